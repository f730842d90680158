import { entryIn, safeObject } from '@/core/format/safe'
import type { HomeBlock } from './blocks/home-block'
import type { SiteConfig } from './site-config'

/** Whether the mall is open, which it is as long as the family home leads there. */
export function hasMall({ homeBlocks }: SiteConfig): boolean {
  const family = safeObject(safeObject(homeBlocks).family)
  const blocks = safeObject(family.blocks) as Record<string, HomeBlock | null>
  const keys = Array.isArray(family.blockOrder) ? family.blockOrder : Object.keys(blocks)
  return keys
    .map((key) => entryIn(blocks, key))
    .some((block) => block?.type === 'mallBanner' && block.enabled !== false)
}
