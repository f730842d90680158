import { queryOptions } from '@tanstack/react-query'
import { readList, write } from '@/core/api/request'
import type { CallSide } from '../calls/call-record'
import type { CallSession, PendingCall } from './call-session'

export const startCall = (orderId: number, callerType: CallSide) =>
  write<CallSession>('/api/v1/call/start', { body: { orderId, callerType } })

/** Ends a call. Whatever comes of the request, the call is over for the user. */
export const endCall = (callSessionId: number) =>
  write('/api/v1/call/end', { body: { callSessionId } }).catch(() => {})

export const answerCall = (callSessionId: number, action: 'accept' | 'reject') =>
  write('/api/v1/call/answer', { body: { callSessionId, action } })

export const pendingCalls = queryOptions({
  queryKey: ['pending-calls'],
  queryFn: () => readList<PendingCall>('/api/v1/call/pending', { at: 'sessions' }),
  refetchInterval: 3000,
  refetchIntervalInBackground: true,
})
