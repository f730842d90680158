import { type Column, ConsolePage, EmptyState, PlainTable, TableCard } from '@/console/kit'

const COLUMNS: Column<never>[] = ['工单号', '医疗项目', '服务对象', '执行医护', '状态', '金额'].map(
  (title, at) => ({ title, width: at === 1 ? 200 : 100, main: true, cell: () => null }),
)

/** The dispatch board. It reads nothing: work orders are dispatched from their pool. */
export function HospitalDispatchScreen() {
  return (
    <ConsolePage
      title="派单履约"
      subtitle="查看本机构医疗工单并完成派单与履约调度"
      refreshLabel={false}
    >
      <TableCard>
        <PlainTable label="待派单工单" rows={[]} columns={COLUMNS} />
        <EmptyState icon="route" title="本机构暂无待派单的医疗工单" />
      </TableCard>
    </ConsolePage>
  )
}
