import { useQuery } from '@tanstack/react-query'
import { useIsFocused } from 'expo-router'
import { type ReactNode, useState } from 'react'
import { View } from 'react-native'
import { read } from '@/core/api/request'
import { serverNow } from '@/core/api/server-clock'
import { inChina } from '@/core/format/china-time'
import { momentOf } from '@/core/format/format'
import { safeArray } from '@/core/format/safe'
import { Icon } from '@/core/ui/icon/icon'
import { Grid } from './card-grid'
import { Control } from './control'
import { Line } from './line'
import { Notice } from './notice'
import type { Keyed } from './plain-table'
import { CARD } from './section'
import { retryOf } from './states'

/** How long ago `since` was at the time `now`. */
export function onlineDuration(since: string | null | undefined, now: number) {
  if (!since) return '-'
  const seconds = Math.floor((now - momentOf(since)) / 1000)
  if (!(seconds >= 0)) return '刚刚'
  if (seconds < 60) return `${seconds} 秒`
  const minutes = Math.floor(seconds / 60)
  return minutes < 60 ? `${minutes} 分钟` : `${Math.floor(minutes / 60)} 小时 ${minutes % 60} 分`
}

/** A time as "HH:mm:ss" in China. */
export function clockTime(time: string | number | null | undefined) {
  const moment = typeof time === 'number' ? time : momentOf(time ?? '')
  return Number.isNaN(moment) ? '-' : inChina(moment).format('HH:mm:ss')
}

/**
 * Who is online: caregivers, or without a role families. It is read every ten seconds while the
 * browser's tab is visible; the caregivers also under another page.
 */
export function useOnline<Row>(role?: 'caregiver') {
  const isFocused = useIsFocused()
  return useQuery({
    enabled: isFocused || role === 'caregiver',
    queryKey: ['console', 'online', role],
    refetchInterval: 10_000,
    gcTime: 0,
    async queryFn() {
      const answer = await read<{ rows?: Row[]; total?: unknown }>('/api/v1/admin/users/online', {
        query: { role },
        noRetry: true,
      })
      const rows = safeArray(answer.rows)
      const total = typeof answer.total === 'number' ? answer.total : rows.length
      return { rows, total, readAt: serverNow() }
    },
  })
}

type Props<Row> = {
  title: string
  empty: string
  query: ReturnType<typeof useOnline<Row>>
  onOpen: (row: Row) => void
  /** Who somebody is and since when, at the time of the last read. */
  children: (row: Row, now: number) => { name: string; who: ReactNode; when: ReactNode }
}

/** The people of `useOnline` in a card that folds away. */
export function OnlinePanel<Row extends Keyed>(props: Props<Row>) {
  const [isOpen, setOpen] = useState(true)
  const { data } = props.query
  return (
    <View className={CARD}>
      <Control
        label={props.title}
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        className="min-h-10 flex-row items-center gap-2 rounded-lg px-4 hover:bg-ink/5"
      >
        <Dot />
        <Line strong>{props.title}</Line>
        <View className="flex-1">
          <Line quiet>在线 {data?.total ?? '-'} 人 · 每 10 秒自动刷新</Line>
        </View>
        {data ? <Line quiet>{clockTime(data.readAt)}</Line> : null}
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" size={12} />
      </Control>
      {isOpen ? (
        <View className="max-h-48 px-4 pb-3 web:overflow-y-auto">
          <People {...props} />
        </View>
      ) : null}
    </View>
  )
}

function People<Row extends Keyed>({ query, empty, onOpen, children }: Props<Row>) {
  const { data } = query
  // Each new attempt takes the error of a first read away.
  if (query.isError || (!data && query.errorUpdateCount > 0)) {
    return (
      <Notice tone="danger" action={retryOf(query)}>
        在线数据暂不可用
      </Notice>
    )
  }
  if (!data) {
    return (
      <View role="status" aria-label="加载中" className="flex-row gap-4">
        {[1, 2, 3].map((bar) => (
          <View key={bar} className="h-5 flex-1 rounded-md bg-muted-soft" />
        ))}
      </View>
    )
  }
  if (data.rows.length === 0) return <Line tone="muted">{empty}</Line>
  return (
    <Grid least={360}>
      {data.rows.map((row) => {
        const { name, who, when } = children(row, data.readAt)
        return (
          <Control
            key={row.id}
            label={`${name}，在线详情`}
            onPress={() => onOpen(row)}
            className="grow flex-row items-center gap-2 rounded-md border border-line px-3 py-1.5 hover:border-brand"
          >
            <Dot />
            <View className="flex-1">{who}</View>
            <View className="items-end">{when}</View>
            <Icon name="chevron-right" tone="muted" size={12} />
          </Control>
        )
      })}
    </Grid>
  )
}

const Dot = () => <View className="h-2 w-2 rounded-full bg-success" />
