import { queryOptions } from '@tanstack/react-query'
import { BASE } from '@/core/api/api'
import { path, read, readList, write } from '@/core/api/request'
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
    const answer = await read<Partial<LineStatus>>('/api/v1/call/privacy/status')
    const enabled = answer.enabled === true
    return { enabled, mock: enabled && answer.mock === true }
  },
}

export const dial = (orderId: number, initiator: CallSide) =>
  write<PrivacyDialSession>('/api/v1/call/privacy/dial', {
    body: { orderId: Number(orderId), initiator },
  })

export const hangUp = (orderId: number, callId: PrivacyDialSession['callId']) =>
  write('/api/v1/call/privacy/hangup', {
    body: { orderId: Number(orderId), callId: callId || null },
  })

export const privacyRecords = (orderId: number) =>
  queryOptions({
    queryKey: ['privacy-records', orderId],
    queryFn: () => readCalls<PrivacyCallRecord>('/api/v1/call/privacy/records', 'items', orderId),
  })

export const callRecords = (orderId: number) =>
  queryOptions({
    queryKey: ['call-records', orderId],
    queryFn: () => readCalls<CallRecord>('/api/v1/call/records', 'records', orderId),
  })

async function readCalls<Call extends ListedCall>(address: string, at: string, orderId: number) {
  const calls = await readList<Call>(address, { at, query: { orderId } })
  // Numbers may come as texts.
  return calls.map(
    (call): Call => ({
      ...call,
      id: Number(call.id),
      duration:
        call.duration === null || call.duration === undefined ? null : Number(call.duration),
    }),
  )
}

/** Asks for the address of a recording. It is short-lived: each playing asks for its own. */
export async function privacyRecordingUrl(id: number) {
  const record = await read<{ recordingUrl?: string }>(path`/api/v1/call/privacy/record/${id}`)
  return record.recordingUrl
}

export async function callRecordingUrl(id: number) {
  const ticket = await write<{ path?: string }>(path`/api/v1/call/recordings/${id}/play-ticket`, {
    body: {},
  })
  // Anything but a path would change the host behind which it is put.
  if (!ticket.path?.startsWith('/')) throw new Error('The ticket has no path')
  return BASE + ticket.path
}
