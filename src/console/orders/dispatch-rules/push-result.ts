import type { StatusEntry } from '@/core/status/status'
import type { DispatchPush } from '../order-types'

export const PUSH_RESULT = {
  pending: { text: '等待中', tone: 'muted' },
  accepted: { text: '已接单', tone: 'success' },
  timeout: { text: '超时', tone: 'muted' },
  superseded: { text: '已被接', tone: 'muted' },
  rejected: { text: '已拒单', tone: 'danger' },
} as const satisfies Record<DispatchPush['result'], StatusEntry>
