import {
  type Column,
  Composed,
  fmtAmount,
  Line,
  StatTiles,
  Table,
  useWholeList,
} from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { StatusPill } from '@/core/ui/status-pill'
import { pager } from '../pager'
import { amountColumn } from './amount-column'
import { splitRecords } from './report-requests'
import { fmtSum } from './report-texts'
import type { Settlement } from './report-types'

const TOTALS = [
  ['结算总额', 'total_amount'],
  ['平台(技术服务费)', 'hq_amount'],
  ['加盟商结算', 'franchisee_amount'],
  ['护理员(履约池)', 'caregiver_amount'],
  ['出行费(补贴)', 'travel_fee'],
] as const

const REVERSED = { text: '退款冲正', tone: 'danger' } as const
const SETTLED = { text: '已结算', tone: 'success' } as const

const isReversal = ({ status }: Settlement) => status === 'reversed'

const COLUMNS: Column<Settlement>[] = [
  {
    title: '订单 ｜ 护理员',
    width: 420,
    main: true,
    cell: ({ order_no, caregiver_name, ratio_snapshot, created_at, remark }) => (
      <>
        <Line strong>{`${order_no || '-'} ｜ ${caregiver_name || '-'}`}</Line>
        <Line quiet>
          <Composed
            parts={[
              `比例快照 ${ratio_snapshot ? JSON.stringify(ratio_snapshot) : ''}`,
              fmtDateTime(created_at),
              ...(remark ? [remark] : []),
            ]}
          />
        </Line>
      </>
    ),
  },
  {
    title: '状态',
    width: 104,
    cell: (one) => <StatusPill status={isReversal(one) ? REVERSED : SETTLED} />,
  },
  amountColumn('总额', (one) => one.total_amount, 92),
  amountColumn('总部', (one) => one.hq_amount, 92),
  amountColumn('城市', (one) => one.franchisee_amount, 92),
  amountColumn('护理员', (one) => one.caregiver_amount, 92),
  {
    title: '出行费',
    width: 80,
    align: 'end',
    cell: ({ travel_fee = 0 }) => (travel_fee > 0 ? fmtAmount(travel_fee) : null),
  },
]

export function SettlementsTab() {
  const list = useWholeList(useScreenQuery(splitRecords), (all) => all)
  const { all } = list
  return (
    <>
      {all && (
        <StatTiles
          stats={TOTALS.map(([label, field]) => ({
            label,
            value: fmtSum(all.map((one) => one[field])),
          }))}
        />
      )}
      <Table
        label="分润结算单"
        list={list}
        columns={COLUMNS}
        isUrgent={isReversal}
        empty="暂无结算单"
        emptyIcon="coins"
        pager={pager}
      />
    </>
  )
}
