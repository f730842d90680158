import type { MallOrderRow } from '../mall-types'

/** What is to be packed. Goods of one size name none. */
export const itemsText = ({ items_snapshot }: MallOrderRow) =>
  (items_snapshot ?? [])
    .map(({ name, spec, quantity }) => {
      const size = spec && !spec.startsWith('默认') ? `（${spec}）` : ''
      return `${name}${size}×${quantity}`
    })
    .join('、')

export const noteOf = ({ remark }: MallOrderRow) => `买家备注：${remark}`
