import { useState } from 'react'
import {
  asFilter,
  Chips,
  type Column,
  ConsolePage,
  FilterBar,
  Inline,
  Line,
  Notice,
  SearchField,
  Table,
  useList,
  useOpened,
} from '@/console/kit'
import { consolePath } from '@/console/shell'
import { fmtDateTime } from '@/core/format/format'
import { asId, asText } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import type { ElderAssessment } from '@/domain/assessments/disability'
import { levelBadge, levelChoices } from '../conclusion'
import { assessmentList } from '../elder-requests'
import { AssessmentDrawer } from './assessment-drawer'
import {
  datesLine,
  familyLine,
  isExpired,
  rejectionLine,
  STATUS_CHOICES,
  statusBadge,
  totalOf,
  typeBadge,
} from './assessment-rules'

const PARAMS = { elderId: asId, elderName: asText, status: asFilter }
const LEVEL_CHOICES = levelChoices('等级全部')

const COLUMNS: Column<ElderAssessment>[] = [
  {
    title: '老人',
    width: 200,
    main: true,
    cell: (record) => (
      <>
        <Inline>
          <Line strong>{record.elder_name || '未命名'}</Line>
          {record.elder_age == null ? null : <Line tone="muted">{record.elder_age}岁</Line>}
        </Inline>
        <Line quiet>{familyLine(record)}</Line>
      </>
    ),
  },
  { title: '类型', width: 96, cell: ({ type }) => <Tag {...typeBadge(type)} /> },
  { title: '状态', width: 88, cell: ({ status }) => <StatusPill status={statusBadge(status)} /> },
  {
    title: '等级',
    width: 156,
    cell: (record) => (
      <Inline>
        {record.disability_level == null ? null : <Tag {...levelBadge(record.disability_level)} />}
        {isExpired(record) && <Tag text="已过期" tone="danger" />}
      </Inline>
    ),
  },
  { title: '评分', width: 96, cell: (record) => `总分 ${totalOf(record)}` },
  {
    title: '记录',
    width: 264,
    main: true,
    cell: (record) => (
      <>
        {datesLine(record) ? (
          <Line quiet tone={isExpired(record) ? 'danger' : 'muted'}>
            {datesLine(record)}
          </Line>
        ) : null}
        {rejectionLine(record) ? (
          <Line quiet tone="danger" lines={1}>
            {rejectionLine(record)}
          </Line>
        ) : null}
        <Line quiet>
          提交于 {fmtDateTime(record.created_at)} · 记录 #{record.id}
        </Line>
      </>
    ),
  },
]

export function AdminAssessmentsScreen() {
  const router = useSafeRouter()
  const link = useSafeSearchParams(PARAMS)
  // Another link brings its filter again.
  const [cleared, setCleared] = useState<typeof link>()
  const elderId = link === cleared ? undefined : link.elderId
  const list = useList((asked) => assessmentList({ ...asked, elderId }), {
    keyword: '',
    status: link.status,
    level: '',
  })
  const opened = useOpened<ElderAssessment>()

  return (
    <ConsolePage
      title="失能评估管理"
      actions={[
        {
          label: '档案',
          icon: 'folder-open',
          onPress: () => router.push(consolePath('/admin/elders')),
        },
      ]}
    >
      <FilterBar>
        <SearchField
          placeholder="搜索老人姓名 / 家属手机号"
          button="搜索"
          {...list.search(link.status)}
        />
        <Chips label="状态" choices={STATUS_CHOICES} {...list.filter('status')} />
        <Chips label="等级" choices={LEVEL_CHOICES} {...list.filter('level')} />
      </FilterBar>
      {elderId ? (
        <Notice action={{ label: '清除 ×', kind: 'text', onPress: () => setCleared(link) }}>
          仅显示「{link.elderName || `档案 #${elderId}`}」（档案 #{elderId}）的评估记录
        </Notice>
      ) : null}
      <Table
        label="评估记录"
        list={list}
        columns={COLUMNS}
        toolbar={
          list.rows && (
            <Line quiet>
              {`共 ${list.total} 条评估记录（正式评估录入仅后台；家属自评仅参考，正式等级以录入结论为准）`}
            </Line>
          )
        }
        empty="暂无评估记录（家属在「老人档案 → 失能评估」提交自评后出现在此）"
        onRowPress={opened.open}
        actionsWidth={64}
        actions={(record) => [{ label: '详情', onPress: () => opened.open(record) }]}
      />
      {opened.item && <AssessmentDrawer record={opened.item} onClose={opened.close} />}
    </ConsolePage>
  )
}
