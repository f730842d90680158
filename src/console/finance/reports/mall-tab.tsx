import { type Column, fmtAmount, Line, StatTiles, Table, useWholeList } from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { StatusPill } from '@/core/ui/status-pill'
import { pager } from '../pager'
import { amountColumn } from './amount-column'
import { mallSplit } from './report-requests'
import { goodsText, ratesText } from './report-texts'
import type { MallSale } from './report-types'

const REFUNDED = { text: '已退款（抽佣已回滚）', tone: 'danger' } as const
const SOLD = { text: '已成交', tone: 'success' } as const

const COLUMNS: Column<MallSale>[] = [
  {
    title: '订单 ｜ 城市',
    width: 440,
    main: true,
    cell: (sale) => (
      <>
        <Line strong>{`${sale.order_no} ｜ ${sale.city_name || '-'}`}</Line>
        <Line>{goodsText(sale)}</Line>
        <Line quiet>{`${ratesText(sale)} ｜ ${fmtDateTime(sale.paid_at || sale.created_at)}`}</Line>
      </>
    ),
  },
  {
    title: '状态',
    width: 184,
    cell: ({ status }) => <StatusPill status={status === 'refunded' ? REFUNDED : SOLD} />,
  },
  amountColumn('实付', (sale) => sale.total_amount),
  {
    title: '抽佣',
    width: 150,
    align: 'end',
    cell: ({ commission_amount, commission_rate_snapshot: rate }) =>
      `${fmtAmount(commission_amount)}${typeof rate === 'number' ? `（${rate}%）` : ''}`,
  },
  amountColumn('加盟商', (sale) => sale.franchisee_amount),
]

export function MallTab() {
  const query = useScreenQuery(mallSplit)
  const list = useWholeList(query, ({ rows = [] }) => rows)
  const summary = query.data?.summary
  return (
    <>
      {query.data && (
        <StatTiles
          stats={[
            { label: '商品实付总额', value: fmtAmount(summary?.total_amount) },
            { label: '平台抽佣', value: fmtAmount(summary?.commission_amount) },
            { label: '加盟商结算', value: fmtAmount(summary?.franchisee_amount) },
          ]}
        />
      )}
      <Table
        label="商城分账"
        list={list}
        columns={COLUMNS}
        empty="暂无商城成交订单"
        emptyIcon="store"
        pager={pager}
      />
    </>
  )
}
