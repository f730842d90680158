import { useState } from 'react'
import {
  type Column,
  ConsolePage,
  choicesIn,
  Line,
  Notice,
  Table,
  Tabs,
  timeText,
  useOpened,
} from '@/console/kit'
import { entryIn } from '@/core/format/safe'
import type { StatusEntry } from '@/core/status/status'
import { StatusPill } from '@/core/ui/status-pill'
import { entryFor, fmtRate, rejectsTooMany } from '../shown'
import { useRows } from '../use-rows'
import { Concerned } from './concerned'
import { INCIDENT_TYPE_LABEL, IncidentDialog, ReviewDialog } from './incident-dialogs'
import { incidents, rejectionStats } from './risk-requests'
import type { MedicalIncident, MedicalRejectionStat } from './risk-types'

const TABS = choicesIn({ rejections: '上门驳回统计', incidents: '不良事件' })

export function QualityLedgerPage() {
  const [tab, setTab] = useState<(typeof TABS)[number]['key']>('rejections')
  return (
    <ConsolePage
      title="医务质控台账"
      subtitle="上门驳回统计与护理不良事件复盘整改（不良事件仅医务管理员可见）"
    >
      <Tabs label="台账" tabs={TABS} value={tab} onChange={setTab}>
        {tab === 'rejections' ? <Rejections /> : <Incidents />}
      </Tabs>
    </ConsolePage>
  )
}

const REJECTION_COLUMNS: Column<MedicalRejectionStat>[] = [
  {
    title: '机构',
    width: 280,
    main: true,
    cell: ({ orgName, providerOrgId }) => <Line strong>{orgName || `机构 ${providerOrgId}`}</Line>,
  },
  { title: '驳回', width: 180, cell: ({ rejected }) => `上门驳回 ${rejected} 单` },
  { title: '基数', width: 180, cell: ({ total }) => `统计基数 ${total} 单` },
  {
    title: '比率',
    width: 160,
    align: 'end',
    cell: ({ rate }) => (
      <Line
        strong
        tone={rejectsTooMany(rate) ? 'danger' : 'success'}
      >{`驳回率 ${fmtRate(rate)}`}</Line>
    ),
  },
]

function Rejections() {
  const list = useRows(rejectionStats)
  return (
    <Table<MedicalRejectionStat & { id: number }>
      label="上门驳回统计"
      list={list}
      columns={REJECTION_COLUMNS}
      empty="暂无上门驳回统计"
      emptyIcon="chart-column"
    />
  )
}

const INCIDENT_STATUS_LABEL = {
  open: { text: '待复盘', tone: 'danger' },
  reviewed: { text: '已复盘', tone: 'success' },
  closed: { text: '已关闭', tone: 'muted' },
} as const satisfies Record<string, StatusEntry>

const INCIDENT_COLUMNS: Column<MedicalIncident>[] = [
  {
    title: '事件',
    width: 340,
    main: true,
    cell: ({ id, type, description }) => (
      <>
        <Line strong>{`${entryFor(INCIDENT_TYPE_LABEL, type)} #${id}`}</Line>
        <Line>{description || '（无描述）'}</Line>
      </>
    ),
  },
  {
    title: '状态',
    width: 110,
    cell: ({ status }) => (
      <StatusPill
        status={entryIn(INCIDENT_STATUS_LABEL, status) ?? { text: status, tone: 'danger' }}
      />
    ),
  },
  { title: '对象', width: 130, cell: (incident) => <Concerned {...incident} /> },
  {
    title: '上报',
    width: 190,
    cell: ({ reporter, occurred_at, created_at }) => (
      <>
        <Line>{`上报人 ${reporter || '-'}`}</Line>
        <Line quiet>{`发生 ${timeText(occurred_at || created_at)}`}</Line>
      </>
    ),
  },
]

function Incidents() {
  const list = useRows(incidents)
  const creating = useOpened<true>()
  const reviewing = useOpened<MedicalIncident>()
  return (
    <>
      <Table
        label="不良事件"
        heading={{
          title: '事件记录',
          actions: [{ label: '登记不良事件', kind: 'primary', onPress: () => creating.open(true) }],
        }}
        list={list}
        columns={INCIDENT_COLUMNS}
        note={({ review_conclusion, rectification }) =>
          review_conclusion ? (
            <Notice tone="muted">{`复盘结论：${review_conclusion}${rectification ? `\n整改措施：${rectification}` : ''}`}</Notice>
          ) : null
        }
        empty="暂无不良事件记录"
        emptyIcon="clipboard-list"
        actions={(incident) => [{ label: '复盘 / 整改', onPress: () => reviewing.open(incident) }]}
      />
      {creating.item ? <IncidentDialog onClose={creating.close} /> : null}
      {reviewing.item ? <ReviewDialog incident={reviewing.item} onClose={reviewing.close} /> : null}
    </>
  )
}
