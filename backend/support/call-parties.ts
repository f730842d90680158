import type { CallSide } from '@/support/calls/call-record'
import { own, Refusal } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { MINUTE } from '../core/clock'
import type { Db, Row } from '../core/store'
import { isSame, seal } from '../files/secret'
import { type OrderRecord, serviceOrders } from '../orders/order-record'
import { soundAnswer } from '../speech/speech'

export const PARTIES = ['family', 'caregiver'] as const

/** A call of either kind. It knows accounts, never their phone numbers. */
export interface Call extends Row {
  orderId: number
  familyId: number
  caregiverId: number
  callerType: CallSide
  startedAt: number
  /** Whole seconds of talk, once it is over. */
  duration?: number
}

/** The order that a request names, when the caller is its family or its caregiver. */
export const orderOfParty = (db: Db, caller: Account, id: unknown) =>
  own(
    db(serviceOrders).get(Number(id)),
    ({ accountId, caregiver_id }) => caller.id === accountId || caller.id === caregiver_id,
  )

/** One who is only offered the order is not its caregiver yet. */
export const caregiverOf = ({ status, caregiver, caregiver_id }: OrderRecord) =>
  caregiver && status !== 'pending_dispatch' ? caregiver_id : undefined

export const isUnderWay = ({ status }: OrderRecord) =>
  ['pending_dispatch', 'pending_visit', 'pending_service', 'in_service'].includes(status)

export function namesOf(db: Db, order: OrderRecord): Record<CallSide, string> {
  const { realName, nickname } = db(accounts).get(order.accountId)?.profile ?? {}
  return { family: realName || nickname || '家属', caregiver: order.caregiver?.name ?? '' }
}

/** A caregiver who takes an order over has no part in the calls of the one before. */
export const tookPart = (caller: Account) => (call: Call) =>
  caller.id === call.familyId || caller.id === call.caregiverId

export const otherSide = (side: CallSide): CallSide => (side === 'family' ? 'caregiver' : 'family')

const TICKET_LIFETIME = 10 * MINUTE

/** Players send no login: the path itself lets its holder hear the recording, for some minutes. */
export function ticketFor(path: string, now: number) {
  const until = now + TICKET_LIFETIME
  return `${path}?until=${until}&sign=${seal('recording', path, until)}`
}

/** Nothing is recorded here: tones stand for the talk. */
export function recordingAnswer({ request, now }: { request: Request; now: number }, call?: Call) {
  const { pathname, searchParams } = new URL(request.url)
  const until = Number(searchParams.get('until'))
  const isSigned = isSame(searchParams.get('sign'), seal('recording', pathname, until))
  if (!isSigned || now >= until || !call) throw new Refusal(403, 'ADDRESS_EXPIRED', '链接已失效')
  return soundAnswer(request, Math.max(1, call.duration ?? 0) * 5)
}
