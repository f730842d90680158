import { useIsFocused } from 'expo-router'
import { useState } from 'react'
import { View } from 'react-native'
import {
  Button,
  Chips,
  ConsolePage,
  Control,
  DateRange,
  Dialog,
  EmptyState,
  FilterBar,
  Inline,
  Line,
  type List,
  ListFrame,
  useExport,
} from '@/console/kit'
import { fmtCents } from '../clearings/clearing-texts'
import { pagerOf } from '../pager'
import { useFinanceList } from '../use-finance-list'
import { EmployeeLines } from './employee-detail'
import { type EmployeeRow, employeeExport, employeeList } from './employee-requests'
import { EmployeeTable } from './employee-table'

const VIEWS = [
  { key: 'all', label: '批量总表' },
  { key: 'one', label: '单人清单' },
] as const

const NO_RANGE = { from: '', to: '' }

type Shown = { view: 'all' | 'one'; chosen?: EmployeeRow }

/**
 * What caregivers have earned. Each return begins without a range, with the view and the caregiver
 * as they were.
 */
export function AdminFinanceEmployeeSettlementsScreen() {
  const isFocused = useIsFocused()
  const [visit, setVisit] = useState({ isFocused, count: 0 })
  if (visit.isFocused !== isFocused) setVisit({ isFocused, count: visit.count + Number(isFocused) })
  const [shown, setShown] = useState<Shown>({ view: 'all' })
  return <Employees key={visit.count} {...shown} show={setShown} />
}

function Employees({ view, chosen, show }: Shown & { show: (shown: Shown) => void }) {
  const list = useFinanceList(employeeList, NO_RANGE)
  const [isPicking, setPicking] = useState(false)
  const exporting = useExport({
    ...employeeExport(list.filters, view === 'one' ? chosen?.id : undefined),
    label: '导出CSV',
    failed: { title: '导出失败', text: '请重试' },
    disabled: view === 'one' && !chosen,
  })

  function open(row: EmployeeRow) {
    setPicking(false)
    show({ view: 'one', chosen: row })
  }

  return (
    <ConsolePage
      title="员工结算清单"
      subtitle="按人聚合结算（应发/加价/扣款/代扣代缴/实发），金额以分计算、元展示；城市后台仅显示本市护理员"
      actions={[exporting]}
    >
      <FilterBar>
        <Chips
          label="视图"
          choices={VIEWS}
          value={view}
          onChange={(view) => show({ view, chosen })}
        />
        <DateRange value={list.filters} onChange={list.setFilters} />
      </FilterBar>
      {view === 'all' ? (
        <EmployeeTable list={list} onOpen={open} />
      ) : (
        <>
          <Inline>
            <Line tone="muted">当前护理员</Line>
            <Button
              icon="user-nurse"
              label={chosen?.name ?? '点击选择护理员'}
              onPress={() => setPicking(true)}
            />
          </Inline>
          {chosen ? (
            <EmployeeLines key={chosen.id} id={chosen.id} range={list.filters} />
          ) : (
            <EmptyState icon="user-nurse" title="请选择护理员查看逐单结算明细" />
          )}
        </>
      )}
      {isPicking && <Picker list={list} onPick={open} onClose={() => setPicking(false)} />}
    </ConsolePage>
  )
}

type PickerProps = {
  list: List<EmployeeRow>
  onPick: (row: EmployeeRow) => void
  onClose: () => void
}

function Picker({ list, onPick, onClose }: PickerProps) {
  return (
    <Dialog title="选择护理员" onClose={onClose}>
      <ListFrame list={list} empty="暂无结算记录" pager={pagerOf('人')} bare>
        {(rows) => (
          <View className="gap-1">
            {rows.map((row) => (
              <Control
                key={row.id}
                onPress={() => onPick(row)}
                className="gap-0.5 rounded-md px-3 py-2 hover:bg-ink/8"
              >
                <Line strong>{row.name}</Line>
                <Line quiet>
                  {`${row.phone_masked || '—'} ｜ ${row.city_name || '—'} ｜ 本期 ${row.service_count} 单 ｜ 实发 ${fmtCents(row.net_cents)}`}
                </Line>
              </Control>
            ))}
          </View>
        )}
      </ListFrame>
    </Dialog>
  )
}
