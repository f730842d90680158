import { type Column, Composed, Inline, Line } from '@/console/kit'
import { fmtYuan } from '@/core/format/format'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { HOUSEKEEPING_BLOCK } from '@/domain/catalog/biz-blocks'
import type { OrderRow } from '../order-types'
import { detailParts, flagsOf, reviewLine, statusOf, titleOf, travelLine } from './order-row'

export const ORDER_COLUMNS: Column<OrderRow>[] = [
  { title: '订单号', width: 132, cell: (order) => order.order_no },
  { title: '状态', width: 84, cell: (order) => <StatusPill status={statusOf(order)} /> },
  { title: '服务', width: 400, main: true, cell: (order) => <ServiceCell order={order} /> },
  {
    title: '金额',
    width: 84,
    align: 'end',
    cell: (order) => (
      <Line strong tone="price">
        {fmtYuan(order.total_amount)}
      </Line>
    ),
  },
]

function ServiceCell({ order }: { order: OrderRow }) {
  const travel = travelLine(order)
  const review = reviewLine(order)
  return (
    <>
      <Inline>
        <Line strong>{titleOf(order)}</Line>
        {order.biz_block === HOUSEKEEPING_BLOCK ? <Tag text="家政" tone="teal" /> : null}
        {flagsOf(order).map((flag) => (
          <Tag key={flag.text} {...flag} />
        ))}
        {travel ? <Line quiet>{travel}</Line> : null}
        {review ? (
          <Line quiet tone={order.review_star ? 'warning' : 'muted'}>
            {review}
          </Line>
        ) : null}
      </Inline>
      <Line quiet>
        <Composed parts={detailParts(order)} />
      </Line>
    </>
  )
}
