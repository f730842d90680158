import { entryIn, safeObject } from '@/core/format/safe'
import type { HomeBlock } from '@/domain/home/blocks/home-block'
import type { SiteConfig } from '@/domain/home/site-config'
import { useSiteWatch } from '@/domain/home/use-site-watch'

/** Whether the mall is open. It stays open until an answer says otherwise. */
export function useMallEnabled(period = 3000): boolean {
  return !useSiteWatch(isClosed, { period })
}

/**
 * Whether the mall is closed. It is undefined for an open one, as before the first answer: that one
 * draws nothing again.
 */
const isClosed = (site: SiteConfig) => !hasMall(site) || undefined

/** Whether the mall is open, which it is as long as the family home leads there. */
export function hasMall({ homeBlocks }: SiteConfig): boolean {
  const family = safeObject(safeObject(homeBlocks).family)
  const blocks = safeObject(family.blocks) as Record<string, HomeBlock | null>
  const keys = Array.isArray(family.blockOrder) ? family.blockOrder : Object.keys(blocks)
  return keys
    .map((key) => entryIn(blocks, key))
    .some((block) => block?.type === 'mallBanner' && block.enabled !== false)
}
