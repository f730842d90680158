import { safeArray } from '@/core/format/safe'
import type { HomeBlock, HomeBlocksConfig } from '@/domain/home/blocks/home-block'

/** A service or a package. */
interface Offer {
  id: number
  name: string
  status?: string
  is_hot?: boolean
  biz_block?: number | string
  biz_form?: string | null
}

export interface Catalog {
  items: Offer[]
  packages: Offer[]
  categories: { id: number; name: string }[]
}

export type HotItemRef = NonNullable<HomeBlock<'quickEntries'>['hotItems']>[number]
export type HotChange = HotItemRef & { isHot: boolean }
/** How many flags were written and how many were not; or the catalogue could not be read. */
export type HotSync = { synced: number; failed: number } | 'unread'

export const isSameRef = (a: HotItemRef, b: HotItemRef) =>
  a.kind === b.kind && Number(a.id) === Number(b.id)

export const offersOf = ({ items, packages }: Catalog) => [
  ...items.map((item) => ({ ...item, kind: 'item' as const })),
  ...packages.map((one) => ({ ...one, kind: 'package' as const })),
]

/** The family's quick entries. Only the block under this very key counts. */
const quickEntriesOf = ({ family }: HomeBlocksConfig) =>
  (family.blocks.quickEntries ?? {}) as Partial<HomeBlock<'quickEntries'>>

/** What a save makes hot in the catalogue. With none, it leaves the catalogue alone. */
export function syncedHotItems(blocks: HomeBlocksConfig) {
  const { followDirectoryHot, hotItems } = quickEntriesOf(blocks)
  return followDirectoryHot === false ? [] : safeArray(hotItems)
}

export const hotChanges = (chosen: HotItemRef[], catalog: Catalog): HotChange[] =>
  offersOf(catalog).flatMap(({ id, kind, is_hot }) => {
    const isHot = chosen.some((one) => isSameRef(one, { id, kind }))
    return isHot === Boolean(is_hot) ? [] : [{ id, kind, isHot }]
  })

const SAVED = '已保存，前端即时生效'

export function savedTipText(sync: HotSync) {
  if (sync === 'unread') return `${SAVED}（服务目录读取失败，热门标记未同步，请再次保存）`
  const { synced, failed } = sync
  if (synced + failed === 0) return SAVED
  return `${SAVED}（目录热门标记已同步 ${synced} 项${failed > 0 ? `，${failed} 项同步失败` : ''}）`
}
