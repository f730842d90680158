import { useScreenQuery } from '@/core/query/use-screen-query'
import { hallBlockKeys } from '@/domain/home/blocks/hall-order'
import type { HomeBlocksEnd } from '@/domain/home/blocks/home-block'
import type { SiteConfig } from '@/domain/home/site-config'
import { useSiteWatch } from '@/domain/home/use-site-watch'
import { allExamsPassed } from '../order-card/pool-requests'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'

function hallPageOf({ homeBlocks }: SiteConfig) {
  const composed = homeBlocks?.caregiver as Partial<HomeBlocksEnd> | undefined
  return Array.isArray(composed?.blockOrder) ? composed : undefined
}

/** The blocks that the console has composed, top to bottom. They are read beside the hall. */
export function useHallBlocks() {
  const { isCaregiver } = useCaregiverLogin()
  const exams = useScreenQuery({ ...allExamsPassed(), enabled: isCaregiver })
  const page = useSiteWatch(hallPageOf) ?? {}
  return hallBlockKeys(page.blockOrder ?? [], exams.data === true).flatMap((key) => {
    const block = page.blocks?.[key]
    return block && block.enabled !== false ? [{ key, block }] : []
  })
}
