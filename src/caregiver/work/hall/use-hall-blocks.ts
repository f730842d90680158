import { useState } from 'react'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { HomeBlocksEnd } from '@/domain/home/blocks/home-block'
import { useSiteWatch } from '@/domain/home/use-site-watch'
import { allExamsPassed } from '../order-card/pool-requests'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'
import { hallBlockKeys } from './hall-blocks'

/** The blocks that the console has composed, top to bottom. They are read beside the hall. */
export function useHallBlocks() {
  const { isCaregiver } = useCaregiverLogin()
  const exams = useScreenQuery({ ...allExamsPassed(), enabled: isCaregiver })
  const [page, setPage] = useState<Partial<HomeBlocksEnd>>({})
  useSiteWatch((site) => {
    const composed = site.homeBlocks?.caregiver as Partial<HomeBlocksEnd> | undefined
    if (Array.isArray(composed?.blockOrder)) setPage(composed)
  })
  return hallBlockKeys(page.blockOrder ?? [], exams.data === true).flatMap((key) => {
    const block = page.blocks?.[key]
    return block && block.enabled !== false ? [{ key, block }] : []
  })
}
