import { type Column, Inline, Line } from '@/console/kit'
import { fmtYuan } from '@/core/format/format'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import type { OrderRow } from '../order-types'
import { detailLine, flagsOf, reviewLine, statusOf, titleOf, travelLine } from './order-row'

const HOUSEKEEPING = 8

export const ORDER_COLUMNS: Column<OrderRow>[] = [
  { title: '订单号', width: 184, cell: (order) => <NumberCell order={order} /> },
  { title: '状态', width: 88, cell: (order) => <StatusPill status={statusOf(order)} /> },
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

function NumberCell({ order }: { order: OrderRow }) {
  return (
    <>
      <Line>{order.order_no}</Line>
      <Inline>
        {flagsOf(order).map((flag) => (
          <Tag key={flag.text} {...flag} />
        ))}
        {order.biz_block === HOUSEKEEPING ? <Tag text="家政" tone="teal" /> : null}
      </Inline>
    </>
  )
}

function ServiceCell({ order }: { order: OrderRow }) {
  const travel = travelLine(order)
  const review = reviewLine(order)
  return (
    <>
      <Inline>
        <Line strong>{titleOf(order)}</Line>
        {travel ? <Line quiet>{travel}</Line> : null}
        {review ? (
          <Line quiet tone={order.review_star ? 'warning' : 'muted'}>
            {review}
          </Line>
        ) : null}
      </Inline>
      <Line quiet>{detailLine(order)}</Line>
    </>
  )
}
