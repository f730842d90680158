import type { CallRecord, CallSide } from '@/support/calls/call-record'
import { own, Refusal } from '../core/answer'
import { accounts } from '../core/auth'
import { localTime } from '../core/clock'
import type { Area } from '../core/platform'
import { collection } from '../core/store'
import { serviceOrders } from '../orders/order-record'
import {
  type Call,
  orderOfParty,
  otherSide,
  PARTIES,
  recordingAnswer,
  ticketFor,
  tookPart,
} from './call-parties'

interface VoiceCall extends Call, Pick<CallRecord, 'recording'> {
  status: 'pending' | 'connected' | 'completed' | 'missed' | 'rejected'
  /** As the two were called at the time. */
  names: Record<CallSide, string>
}

const voiceCalls = collection<VoiceCall>('voice_calls', ['orderId'])

const RECORDINGS = '/api/v1/call/recordings'

/** Voice calls within the apps. */
export const calls: Area = {
  name: 'calls',
  routes(api) {
    // Nobody can start a call yet.
    api.get('/api/v1/call/pending', 'caregiver', () => ({ sessions: [] }))

    api.get('/api/v1/call/records', PARTIES, ({ db, caller, query }) => {
      const orderId = orderOfParty(db, caller, query.get('orderId')).id
      const made = db(voiceCalls).list({ orderId }).filter(tookPart(caller))
      return { records: made.reverse().map(recordOf) }
    })

    api.post(`${RECORDINGS}/:id/play-ticket`, PARTIES, ({ db, caller, now, params }) => {
      const { id, recording } = own(db(voiceCalls).get(Number(params.id)), tookPart(caller))
      if (recording !== 'done') throw new Refusal(409, 'NO_RECORDING', '录音尚未生成')
      return { path: ticketFor(`${RECORDINGS}/${id}/audio`, now) }
    })

    api.get(`${RECORDINGS}/:id/audio`, 'public', (asked) =>
      recordingAnswer(asked, asked.db(voiceCalls).get(Number(asked.params.id))),
    )
  },

  /** Before the oldest visit the caregiver asked for the way, and got through the second time. */
  seedsAfter: ['orders'],
  seed(db) {
    const order = db(serviceOrders).find({ status: 'completed' })
    if (!order?.caregiver_id || !order.arrived_at) return
    const arrival = Date.parse(order.arrived_at)
    const { realName = '' } = db(accounts).get(order.accountId)?.profile ?? {}
    const call = {
      orderId: order.id,
      familyId: order.accountId,
      caregiverId: order.caregiver_id,
      callerType: 'caregiver',
      names: { family: realName, caregiver: order.caregiver?.name ?? '' },
    } as const
    db(voiceCalls).insert({
      ...call,
      startedAt: arrival - 540_000,
      status: 'missed',
      recording: 'off',
    })
    db(voiceCalls).insert({
      ...call,
      startedAt: arrival - 360_000,
      status: 'completed',
      duration: 18,
      recording: 'done',
    })
  },
}

function recordOf(call: VoiceCall): CallRecord {
  const { id, status, callerType, names, recording } = call
  const calleeType = otherSide(callerType)
  const identities = { family: `f_${call.familyId}`, caregiver: `c_${call.caregiverId}` }
  return {
    id,
    status,
    callerType,
    calleeType,
    callerName: names[callerType],
    calleeName: names[calleeType],
    callerUserId: identities[callerType],
    calleeUserId: identities[calleeType],
    startTime: localTime(call.startedAt),
    duration: call.duration ?? null,
    hasRecording: recording !== 'off' && recording !== 'failed',
    recording,
  }
}
