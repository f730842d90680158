import { safeArray, safeNumber } from '@/core/format/safe'
import type { Tone } from '@/core/ui/theme'
import { HOME_GRIDS, hasTile } from '@/domain/catalog/taxonomy'
import type { CoreBlock } from '../composition'
import { bySort, type HomeContent } from '../home-content'

export interface GridTile {
  /** The category whose page the tile opens. */
  key: string
  title: string
  note: string
  icon?: string
  tone: Tone
  /** The colours that the console gave the tile, in place of its tone's. */
  colors: { bg?: unknown; color?: unknown }
  /** Whether the city offers nothing of the category. */
  isEmpty: boolean
}

/** How a category's tile looks. One that the app does not know looks like the first. */
export const tileStyleOf = (categoryId: number | string): { icon: string; tone: Tone } =>
  HOME_GRIDS.find(({ key }) => key === Number(categoryId)) ?? HOME_GRIDS[0]!

const NOTHING_HERE = '该城市暂未上架'

/** Gives the categories as tiles, in the words and colours that the console gave them. */
export function gridTiles(
  { items, categoryIds }: CoreBlock<'serviceGrid'>,
  { categories, counts }: Pick<HomeContent, 'categories' | 'counts'>,
): GridTile[] {
  const entries = safeArray(items).filter((entry) => entry?.key)
  const configured = new Map(entries.map((entry) => [String(entry.key), entry]))
  // What the console has picked, in its order; everything when it has picked nothing.
  const picked = safeArray(categoryIds).map(Number)
  const isShown = (id: number) => (picked.length > 0 ? picked.includes(id) : hasTile(id))
  const shown = categories.filter(({ id }) => isShown(Number(id)))

  const tiles =
    shown.length > 0
      ? shown
          .filter(({ id }) => configured.get(String(id))?.enabled !== false)
          .map(({ id, name, icon, sort, items_count }) => {
            const entry = configured.get(String(id))
            const usual = typeof entry?.sort === 'number' ? entry.sort : sort
            return {
              key: String(id),
              title: entry?.title || name,
              subtitle: entry?.subtitle || (items_count ? `${items_count}项服务` : NOTHING_HERE),
              icon: entry?.icon || icon || tileStyleOf(id).icon,
              colors: entry?.color,
              sort: picked.length > 0 ? picked.indexOf(Number(id)) : usual,
            }
          })
      : entries
          .filter(({ enabled }) => enabled)
          .map(({ key, title = '', subtitle, icon, color, sort }) => ({
            key: String(key),
            title,
            subtitle,
            icon,
            colors: color,
            sort,
          }))

  return tiles.sort(bySort).map(({ key, title, subtitle, icon, colors }) => {
    const count = counts[key]
    const { tone } = tileStyleOf(key)
    const counted = count ? `${count}项内容` : subtitle
    const note = count === 0 ? NOTHING_HERE : configured.get(key)?.subtitle || counted || ''
    return {
      key,
      title,
      note,
      icon,
      tone,
      colors: typeof colors === 'object' ? { ...colors } : {},
      isEmpty: count === 0,
    }
  })
}

/** Says how the console wants the tiles laid out, where it says something possible. */
export function gridLayout({ layout }: CoreBlock<'serviceGrid'>) {
  const { columns, iconPosition, cardRadius, gap } = layout ?? {}
  return {
    columns: columns === 2 ? 2 : 3,
    isIconLeft: iconPosition === 'left',
    radius: safeNumber(cardRadius) > 0 ? safeNumber(cardRadius) : 16,
    gap: safeNumber(gap, 10) >= 0 ? safeNumber(gap, 10) : 10,
  }
}

export const inRows = <Entry>(entries: Entry[], columns: number): Entry[][] =>
  Array.from({ length: Math.ceil(entries.length / columns) }, (_, row) =>
    entries.slice(row * columns, (row + 1) * columns),
  )
