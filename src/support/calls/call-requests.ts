import { queryOptions } from '@tanstack/react-query'
import { api, BASE } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type {
  CallRecord,
  CallSide,
  LineStatus,
  ListedCall,
  PrivacyCallRecord,
  PrivacyDialSession,
} from './call-record'

export const lineStatus = {
  queryKey: ['privacy-line'],
  queryFn: async (): Promise<LineStatus> => {
    const answer = await api<Partial<LineStatus> | null>('/api/v1/call/privacy/status')
    const enabled = answer?.enabled === true
    return { enabled, mock: enabled && answer?.mock === true }
  },
}

export const dial = (orderId: number, initiator: CallSide) =>
  api<PrivacyDialSession | null>('/api/v1/call/privacy/dial', {
    method: 'POST',
    body: { orderId: Number(orderId), initiator },
  })

export const hangUp = (orderId: number, callId: PrivacyDialSession['callId']) =>
  api('/api/v1/call/privacy/hangup', {
    method: 'POST',
    body: { orderId: Number(orderId), callId: callId || null },
  })

export const privacyRecords = (orderId: number) =>
  queryOptions({
    queryKey: ['privacy-records', orderId],
    queryFn: async () => {
      const path = `/api/v1/call/privacy/records?orderId=${Number(orderId)}`
      return tidied((await api<{ items?: PrivacyCallRecord[] } | null>(path))?.items)
    },
  })

export const callRecords = (orderId: number) =>
  queryOptions({
    queryKey: ['call-records', orderId],
    queryFn: async () => {
      const path = `/api/v1/call/records?orderId=${Number(orderId)}`
      return tidied((await api<{ records?: CallRecord[] } | null>(path))?.records)
    },
  })

/** Numbers may come as texts. */
const tidied = <Call extends ListedCall>(calls?: Call[]): Call[] =>
  safeArray(calls).map((call) => ({
    ...call,
    id: Number(call.id),
    duration: call.duration === null || call.duration === undefined ? null : Number(call.duration),
  }))

/** The addresses of recordings are short-lived: each playing asks for its own. */
export async function privacyRecordingUrl(id: number) {
  const path = `/api/v1/call/privacy/record/${id}`
  return (await api<{ recordingUrl?: string } | null>(path))?.recordingUrl
}

export async function callRecordingUrl(id: number) {
  const ticket = await api<{ path?: string } | null>(`/api/v1/call/recordings/${id}/play-ticket`, {
    method: 'POST',
    body: {},
  })
  // Anything but a path would change the host behind which it is put.
  if (!ticket?.path?.startsWith('/')) throw new Error('The ticket has no path')
  return BASE + ticket.path
}
