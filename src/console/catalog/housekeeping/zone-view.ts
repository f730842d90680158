import { fits } from '@/console/kit'
import { HOUSEKEEPING_BLOCK } from '@/domain/catalog/biz-blocks'
import type { HousekeepingBlock } from '@/domain/catalog/housekeeping'
import type { ItemRow } from '../catalog-types'

export const bySort = (blocks: readonly HousekeepingBlock[]) =>
  [...blocks].sort((a, b) => a.sort - b.sort)

export const zoneItems = (items: ItemRow[]) =>
  items
    .filter(({ biz_block }) => Number(biz_block) === HOUSEKEEPING_BLOCK)
    .sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0) || a.id - b.id)

/** What the tab keeps while another one is shown. */
export const ZONE_VIEW = { search: '', subType: '', isManaging: false }

export type ZoneView = typeof ZONE_VIEW

export const shownItems = (items: ItemRow[], { search, subType }: ZoneView) =>
  items.filter(
    ({ name, sub_type }) =>
      name.toLowerCase().includes(search.trim().toLowerCase()) && fits(subType, sub_type),
  )

export const countOnSale = (items: ItemRow[]) =>
  items.filter(({ status }) => status === 'on').length

export function zoneSummary(items: ItemRow[]) {
  const onSale = countOnSale(items)
  const ungrouped = items.filter(({ hk_block }) => !hk_block).length
  const counts = `共 ${items.length} 项 · 上架 ${onSale} · 下架 ${items.length - onSale}`
  return `${counts}${ungrouped ? ` · 未分组 ${ungrouped} 项` : ''}；增删改/上下架/排序后家属端 ≤3 秒同步`
}

/** The height of a block's row, and so the travel that moves it by one place. */
export const DRAG_STEP = 56

/** `startY` follows each step that is taken, and stays where it is at either end of the list. */
export type BlockDrag = { key: string; startY: number; order: string[] }

export function moveBlockDrag(drag: BlockDrag, y: number): BlockDrag {
  const offset = y - drag.startY
  const step = Math.sign(offset)
  const at = drag.order.indexOf(drag.key)
  const neighbour = drag.order[at + step]
  if (Math.abs(offset) < DRAG_STEP || at < 0 || neighbour === undefined) return drag
  const order = [...drag.order]
  order[at] = neighbour
  order[at + step] = drag.key
  return moveBlockDrag({ ...drag, order, startY: drag.startY + step * DRAG_STEP }, y)
}
