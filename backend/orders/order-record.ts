import type { ElderRecord } from '@/domain/elders/elder-record'
import type { ListedOrder, OrderItem, ServiceOrder } from '@/domain/orders/service-order'
import type { Terms } from '../catalog/items'
import type { ItemSnapshot } from '../catalog/pricing'
import { DAY, localDate, localTime, MINUTE, timeAt } from '../core/clock'
import { cents } from '../core/money'
import { collection, type Row } from '../core/store'
import type { SharesSnapshot } from '../finance/snapshot'
import type { Point } from '../location/geography'
import type { OrderMove, OrderStatus } from './order-moves'

/** Kept elsewhere, or in another form. */
type Answered =
  | 'recordingUrl'
  | 'trackPoints'
  | 'media_files'
  | 'cancel_request'
  | 'dispatch_progress'
  | 'refund'
  | 'address_snapshot'
  | Exclude<keyof ListedOrder, 'session_id'>

/** What caregivers are told of an item besides. */
type ItemFacts = 'durationMin' | 'is_medical' | 'sub_type' | 'item_meta'

/** Of a course its title; of a membership its plan's name and length. */
type Watched = { title?: string; label?: string; months?: number }

type Shown = Omit<ServiceOrder, 'id' | 'status' | 'created_at' | 'events' | 'items_snapshot'>

/**
 * An order with everything as it was when it was placed: prices, address and elder do not follow
 * later changes. Only `order-moves` gives it another status.
 */
export interface OrderRecord extends Row, Omit<Shown, Answered> {
  accountId: number
  status: OrderStatus
  created_at: string
  events: NonNullable<ServiceOrder['events']>
  items_snapshot: (OrderItem & Partial<Pick<ItemSnapshot, ItemFacts>> & Watched)[]
  /** Of a visit, with the place where the caregiver checks in. */
  address_snapshot?: ServiceOrder['address_snapshot'] & {
    lat?: number | null
    lng?: number | null
    area_id?: number | null
    region_code?: string | null
  }
  /** The rates and fees that held for its items. No app is told. */
  terms_snapshot?: (Terms & { id: number })[]
  /** How its money is shared. */
  shares: SharesSnapshot
  /** What it was asked for with, to know a repeat of it. */
  request?: string
  /** Who has made which move, to know a repeat of it. */
  made?: Partial<Record<OrderMove, number>>

  /** What staff read besides the events, in their words. */
  trail?: { event: string; detail?: string; created_at: string }[]

  /** The care plan that it is under. */
  plan_id?: number
  elder_ids?: number[]
  elders_snapshot?: Partial<ElderRecord>[]
  /** The versions of what the family has agreed to. */
  agreements?: { service?: string; medical?: string }
  medical_order?: Record<string, string>
  /** The institution that carries out medical care. */
  provider_org_id?: number
  provider_region_id?: number

  /** Who has called it off, or as its caregiver given it back; why, and when. */
  cancel_by?: string
  cancel_reason?: string
  cancelled_at?: string

  package_id?: number
  package_name?: string
  /** What its package asks of a caregiver, beside what the items ask. */
  package_certs?: string[]
  caregiver_count?: number
  /** Visits of a package that are done. */
  visits_done?: number
  /** Of a monthly package, from the end of its first visit on: see `planNextVisit`. */
  series?: {
    /** Its first order: a family may buy the same package for both parents. */
    first_id: number
    /** The day of the first visit, and how many were bought. */
    start: string
    total: number
    /** Paid money that came from the order before, and that went on to the next. */
    brought_cents: number
    passed_on_cents?: number
  }

  /** The account whose order it is; its family sees a `caregiver` once that has accepted. */
  caregiver_id?: number
  /** Of a sign-up: who looks after the guest. It is no visit of hers. */
  host_id?: number
  /** The pushes of its latest offer; missing until it is offered. */
  push_ids?: number[]
  /** Who does not want it, and why: it is not offered to them again. */
  declined?: { by: number; reason: string }[]
  arrived_at?: string
  /** Where the caregiver checked in and left; "manual" on her word alone. */
  whereabouts?: Partial<Record<'arrival' | 'departure', Point | 'manual'>>
  /** When the elder was told about the recording. */
  notice_at?: string

  /** Files, as `fileAddress` takes them. */
  recording?: string
  media?: { kind: 'photo' | 'video'; file: string }[]
  extra_recordings?: string[]

  /** When the caregiver's report came in. */
  reported_at?: string
  signature?: { file: string; signerName: string; signedAt: string }
}

export const serviceOrders = collection<OrderRecord>('service_orders', [
  'accountId',
  'order_no',
  'session_id',
  'caregiver_id',
  ['accountId', 'status'],
  ['caregiver_id', 'status'],
  ['caregiver_id', 'scheduled_date'],
  ['order_type', 'status'],
  'status',
  'city_id',
  ['city_id', 'status'],
])

/** A hospital carries it out: it is no business of the caregivers, their dispatch or their pay. */
export const isHospitals = ({ provider_org_id }: OrderRecord) => provider_org_id !== undefined

/** Some addresses are on no map. */
export function placeOfOrder({ address_snapshot }: OrderRecord): Point | undefined {
  const { lat, lng } = address_snapshot ?? {}
  return typeof lat === 'number' && typeof lng === 'number' ? { lat, lng } : undefined
}

/** The price of the order's next visit: of a monthly package a part of its total. */
export const visitCents = ({ total_amount = 0, package_times_total }: OrderRecord) =>
  Math.round(cents(total_amount) / (package_times_total || 1))

/**
 * When the visit is to begin, in ms. Housekeeping is booked for a band: "09:00-12:00". The hour may
 * have passed when it was booked: then "at once" is meant.
 */
export const visitTime = ({ scheduled_date = '', scheduled_time = '', created_at }: OrderRecord) =>
  Math.max(timeAt(scheduled_date, scheduled_time.slice(0, 5)), Date.parse(created_at))

/** The same as a day and a time of day; both are empty for what needs no visit. */
export function visitMoment(order: OrderRecord) {
  const begins = visitTime(order)
  const text = Number.isNaN(begins) ? '' : localTime(begins)
  return { date: text.slice(0, 10), time: text.slice(11, 16) }
}

/** When it may begin at the latest: a housekeeper comes within the band. */
export const latestVisitTime = (order: OrderRecord) =>
  Math.max(visitTime(order), timeAt(order.scheduled_date!, order.scheduled_time!.slice(-5)))

/** So long may the platform look for somebody who comes "at once". */
const SEARCH_TIME = 30 * MINUTE

/** By when a caregiver has to accept. "At once" is booked with whatever hour stood there. */
export const acceptDeadline = (order: OrderRecord) =>
  Math.max(visitTime(order), Date.parse(order.created_at) + SEARCH_TIME)

/** Paid for, but no caregiver has accepted in time. A hospital's order waits for none. */
export const isLeftWaiting = (order: OrderRecord, now: number) =>
  order.status === 'pending_dispatch' && !isHospitals(order) && acceptDeadline(order) < now

export const weeksAfter = (date: string, weeks: number) =>
  localDate(timeAt(date, '00:00') + weeks * 7 * DAY)
