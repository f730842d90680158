import { useState } from 'react'
import {
  ALL,
  Chips,
  type Choice,
  type Column,
  Drawer,
  Line,
  Table,
  useWholeList,
} from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { type LogFilter, priceLogs } from './price-log-requests'
import type { PriceChangeLog } from './price-log-types'

const FILTERS: Choice<LogFilter>[] = [
  ALL,
  { key: 'hq_item', label: '总部调价' },
  { key: 'city_config', label: '城市定价' },
]

const COLUMNS: Column<PriceChangeLog>[] = [
  {
    title: '服务项',
    width: 220,
    cell: ({ itemName, targetId, targetType, cityName }) => (
      <>
        <Line strong>{itemName || `ID:${targetId}`}</Line>
        <Line quiet>
          {targetType === 'hq_item' ? '总部服务项' : '城市本地配置'}
          {cityName ? ` · ${cityName}` : ''}
        </Line>
      </>
    ),
  },
  {
    title: '变更',
    width: 320,
    main: true,
    cell: ({ field, oldValue, newValue, operatorName, reason }) => (
      <>
        <Line>{`字段 ${field}：${oldValue ?? '-'} → ${newValue ?? '-'}`}</Line>
        <Line quiet>
          操作人：{operatorName || '-'}
          {reason ? ` · 原因：${reason}` : ''}
        </Line>
      </>
    ),
  },
  { title: '时间', width: 160, cell: ({ createdAt }) => fmtDateTime(createdAt) },
]

/**
 * The log of all price changes. It stays mounted while it is hidden, and opens with the filter that
 * was chosen last.
 */
export function PriceLogDrawer({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const [filter, setFilter] = useState<LogFilter>('')
  if (!visible) return null
  return (
    <Drawer title="价格修改审计日志" size="large" onClose={onClose}>
      <Chips label="类型" choices={FILTERS} value={filter} onChange={setFilter} />
      <Entries key={filter} filter={filter} />
    </Drawer>
  )
}

function Entries({ filter }: { filter: LogFilter }) {
  const list = useWholeList(useScreenQuery(priceLogs(filter)), (entries) => entries)
  return <Table label="调价记录" list={list} columns={COLUMNS} empty="暂无调价记录" />
}
