import { timeAs } from '@/console/kit'
import { entryIn } from '@/core/format/safe'
import type { StatusEntry } from '@/core/status/status'
import type { CallRecordingItem } from '../call-types'

const CALL_STATUS_META = {
  completed: { text: '已通话', tone: 'success' },
  connected: { text: '通话中', tone: 'success' },
  pending: { text: '等待接听', tone: 'neutral' },
  missed: { text: '未接听', tone: 'danger' },
  rejected: { text: '已拒接', tone: 'warning' },
} as const satisfies Record<string, StatusEntry>

/** `instead` stands where a recording's buttons would. */
const RECORDING_STATE_META = {
  off: { text: '未录音', tone: 'muted', instead: '无' },
  recording: { text: '录制中', tone: 'warning', instead: '录制中…' },
  pending_file: { text: '录音生成中', tone: 'warning', instead: '录音生成中' },
  done: { text: '已生成', tone: 'success', instead: '无' },
  failed: { text: '录制失败', tone: 'danger', instead: '录制失败' },
} as const

export const callStatusOf = (status: string) =>
  entryIn(CALL_STATUS_META, status) ?? CALL_STATUS_META.pending

export const recordingStateOf = (state: string) =>
  entryIn(RECORDING_STATE_META, state) ?? RECORDING_STATE_META.off

export const fmtTime = (time?: string) => timeAs('YYYY-MM-DD HH:mm:ss', time)

export function fmtDuration(seconds?: number | null) {
  if (typeof seconds !== 'number' || !(seconds > 0)) return '时长未知'
  const minutes = Math.floor(seconds / 60)
  return `${minutes > 0 ? `${minutes}分` : ''}${Math.floor(seconds % 60)}秒`
}

export const maskX = (number = '') =>
  number.length <= 4 ? number || '—' : `${number.slice(0, 3)}****${number.slice(-4)}`

export const orderText = ({ orderId, orderNo }: Pick<CallRecordingItem, 'orderId' | 'orderNo'>) =>
  `订单 ${orderId}${orderNo ? ` · ${orderNo}` : ''}`

export const partyText = (type: string, name: string) =>
  `${type === 'family' ? '家属' : '护理员'} ${name}`
