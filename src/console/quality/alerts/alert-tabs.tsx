import {
  Chips,
  type Column,
  FilterBar,
  Inline,
  Line,
  pageNumbers,
  Table,
  useList,
  useOpened,
} from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { Tag } from '@/core/ui/status-pill'
import { CitiesFailure, CityFilter, type KeptFilters } from '../list-filters'
import { alertList, type EvidenceSource, recordingList } from '../quality-requests'
import type { QcAlert, QcRecording } from '../quality-types'
import { AlertDetail } from './alert-detail'
import { alertTypeOf } from './alert-types'

const TYPE_CHOICES = ['recording_missing', 'gps_break'].map((key) => ({
  key,
  label: alertTypeOf(key).text,
}))

const STATUS_CHOICES = [{ key: 'open', label: '未处理' }]

const ALERT_COLUMNS: Column<QcAlert>[] = [
  { title: '订单号', width: 160, main: true, cell: (alert) => alert.order_no || '-' },
  { title: '护理员', width: 120, main: true, cell: (alert) => alert.caregiver_name || '-' },
  { title: '老人', width: 120, main: true, cell: (alert) => alert.elder_name || '-' },
  {
    title: '告警类型',
    width: 180,
    main: true,
    cell: ({ type, status = 'open', handed_over }) => (
      <Inline>
        <Tag {...alertTypeOf(type)} />
        {status === 'open' ? null : <Line quiet>已处理</Line>}
        {handed_over ? <Line quiet>待城市处理</Line> : null}
      </Inline>
    ),
  },
  { title: '发生时间', width: 160, cell: (alert) => fmtDateTime(alert.created_at) },
]

interface Props {
  kept: KeptFilters
  opened: ReturnType<typeof useOpened<EvidenceSource>>
}

export function AlertsTab({ kept, opened }: Props) {
  const list = useList(alertList, kept.filters)
  const open = ({ id }: QcAlert) => opened.open({ list: 'alerts', id })
  return (
    <>
      <FilterBar>
        <Chips label="类型" choices={TYPE_CHOICES} toggles {...kept.of(list, 'type')} />
        <Chips label="状态" choices={STATUS_CHOICES} toggles {...kept.of(list, 'alertStatus')} />
        <CityFilter {...kept.of(list, 'cityId')} />
      </FilterBar>
      <CitiesFailure list={list} />
      <Table
        label="质控告警"
        list={list}
        columns={ALERT_COLUMNS}
        empty="暂无数据"
        pager={pageNumbers}
        onRowPress={open}
        actions={(alert) => [{ label: '查看', onPress: () => open(alert) }]}
      />
      {opened.item && <AlertDetail source={opened.item} onClose={opened.close} />}
    </>
  )
}

const RECORDING_COLUMNS: Column<QcRecording>[] = [
  { title: '护理员', width: 140, main: true, cell: (row) => row.caregiver_name || '-' },
  { title: '订单', width: 160, main: true, cell: (row) => row.order_no || '-' },
  { title: '时长', width: 120, main: true, cell: (row) => `${row.duration_min ?? 0} 分钟` },
  { title: '创建时间', width: 160, cell: (row) => fmtDateTime(row.created_at) },
]

export function RecordingsTab() {
  const list = useList(recordingList, {})
  const opened = useOpened<EvidenceSource>()
  const open = ({ id }: QcRecording) => opened.open({ list: 'recordings', id })
  return (
    <>
      <Table
        label="录音"
        list={list}
        columns={RECORDING_COLUMNS}
        empty="暂无数据"
        pager={pageNumbers}
        onRowPress={open}
        actions={(row) => [{ label: '查看', onPress: () => open(row) }]}
      />
      {opened.item && <AlertDetail source={opened.item} onClose={opened.close} />}
    </>
  )
}
