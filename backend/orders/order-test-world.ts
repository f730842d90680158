import { createBackend } from '../backend'
import { clientOf } from '../client'
import type { Platform } from '../core/platform'
import type { Played } from './play-order'

/** A family that orders, with everybody else played, at a time that goes on when told. */
export function createOrderWorld() {
  let now = Date.parse('2026-05-01T09:30:00+08:00')
  const backend = createBackend({ now: () => now })
  const ask = clientOf(backend, { role: 'family', phone: '13800000001' })
  const other = clientOf(backend, { role: 'family', phone: '13800000002' })
  const wait = (seconds: number) => {
    now += seconds * 1000
  }
  const play = (id: number, ...moves: Played['move'][]) =>
    moves.map((move) => backend.levers.playOrder({ id, move }))
  const read = async (id: number) => (await ask('GET', `/api/v1/orders/${id}`)).body
  const act = (id: number, action: string, body?: object) =>
    ask('POST', `/api/v1/orders/${id}/${action}`, { body })
  return { backend, ask, other, wait, play, read, act }
}

/** Headquarters decides on the newest request to cancel. */
export function decideCancel(backend: Platform, body: { approve: boolean; rejectReason?: string }) {
  const { id } = backend.levers.records('cancel_requests').at(-1)!
  const path = `/api/v1/admin/order-cancel-requests/${id}/review`
  return clientOf(backend, { username: 'hq' })('POST', path, { body })
}

/** Headquarters gives a plan other items. */
export const adjustPlan = (backend: Platform, id: number, items: object[]) =>
  clientOf(backend, { username: 'hq' })('PUT', `/api/v1/admin/care-plans/${id}`, {
    body: { items },
  })

/** Headquarters decides the newest assessment: with one score for every item, or with a rejection. */
export function decideAssessment(
  backend: Platform,
  verdict: { score: number } | { reason: string },
) {
  const newest = backend.levers.records('elder_assessments').at(-1)
  const { id, items_json } = newest as { id: number; items_json: { key: string }[] }
  const post = (action: string, body: object) =>
    clientOf(backend, { username: 'hq' })('POST', `/api/v1/admin/assessments/${id}/${action}`, {
      body,
    })
  if ('reason' in verdict) return post('reject', verdict)
  const items = items_json.map(({ key }) => ({ key, ...verdict }))
  return post('formal', { items, assessmentDate: '2026-05-01', expiryDate: '2036-04-30' })
}

/** Sample orders of the family. */
export const WAITING_FOR_VISIT = 4
export const WAITING_FOR_CAREGIVER = 5
export const UNPAID = 6

/** To whom goods are sent. A municipality is its own province. */
export const RECEIVER = {
  receiverName: '陈静',
  receiverPhone: '13900000000',
  detail: '解放碑1号',
  province: '重庆市',
  city: '重庆市',
  district: '渝中区',
}

/** One pixel. */
export const HANDWRITING =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg=='

export const REVIEW = {
  reviewType: 'service',
  caregiverStar: 4,
  tags: ['准时上门'],
  content: '很细心',
  images: [],
  responseSpeed: 4,
  serviceQuality: 4,
  afterSale: 5,
  priceTransparency: 5,
}
