import { useState } from 'react'
import { View } from 'react-native'
import {
  ALL,
  Button,
  Chips,
  type Column,
  Input,
  Line,
  pageNumbers,
  Section,
  Table,
  toTheSecond,
  useList,
} from '@/console/kit'
import { StatusPill } from '@/core/ui/status-pill'
import { smsLog } from './settings-requests'
import type { SmsLogEntry } from './settings-types'

const HEADING = {
  icon: 'list-check',
  title: '短信发送日志',
  note: '仅总部可见，手机号已脱敏，用于排查「部分手机收不到验证码」',
} as const

const STATUS_CHOICES = [ALL, { key: 'failed', label: '失败' }, { key: 'success', label: '成功' }]

const COLUMNS: Column<SmsLogEntry>[] = [
  { title: '手机号', width: 132, cell: (entry) => entry.phone },
  {
    title: '状态',
    width: 88,
    cell: ({ status }) => (
      <StatusPill
        status={
          status === 'success'
            ? { text: '成功', tone: 'success' }
            : { text: '失败', tone: 'danger' }
        }
      />
    ),
  },
  {
    title: '场景与时间',
    width: 336,
    cell: ({ scene, createdAt }) => `${scene} · ${toTheSecond(createdAt)}`,
  },
  {
    title: '失败原因',
    width: 240,
    main: true,
    cell: (entry) =>
      entry.status === 'failed' && (
        <>
          <Line tone="danger">上游Code：{entry.upstreamCode || '-'}</Line>
          <Line quiet>摘要：{entry.errorSummary || entry.upstreamMessage || '-'}</Line>
        </>
      ),
  },
]

export function SmsLogPanel({ isHq }: { isHq: boolean }) {
  if (isHq) return <SmsLog />
  return (
    <Section {...HEADING}>
      <Line tone="muted">无权限查看</Line>
    </Section>
  )
}

function SmsLog() {
  const list = useList(smsLog, { phone: '', status: '' })
  const [typed, setTyped] = useState('')
  const [status, setStatus] = useState('')
  const phone = typed.trim()
  const search = () => list.setFilters({ phone, status })

  /** Turns the page, with the filters as they stand, searched for or not. */
  function turnTo(page: number) {
    if (phone !== list.filters.phone || status !== list.filters.status) search()
    list.turnTo(page)
  }

  return (
    <Table
      label="短信发送日志"
      heading={HEADING}
      toolbar={
        <View className="flex-row flex-wrap items-center gap-x-6 gap-y-2">
          <View className="w-56">
            <Input
              label="手机号（精确匹配）"
              placeholder="手机号（精确匹配）"
              inputMode="numeric"
              autoComplete="off"
              maxLength={11}
              bare
              value={typed}
              onChangeText={setTyped}
              onSubmitEditing={search}
            />
          </View>
          <Chips label="状态" choices={STATUS_CHOICES} value={status} onChange={setStatus} />
          <Button label="查询" busyLabel="查询中…" busy={list.query.isFetching} onPress={search} />
        </View>
      }
      list={{ ...list, turnTo }}
      columns={COLUMNS}
      empty="暂无日志"
      pager={(at) => `${pageNumbers(at)}（共 ${at.total} 条）`}
    />
  )
}
