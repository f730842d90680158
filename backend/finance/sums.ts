import { type SettlementRecord, type Split, settlements } from '../caregiver/money/books'
import { Refusal } from '../core/answer'
import { isDay } from '../core/clock'
import type { Cities } from '../core/scope'
import { ANY, type Db } from '../core/store'
import { mallOrders } from '../mall/order-record'
import { isHospitals, serviceOrders } from '../orders/order-record'

export const FINANCE_READERS = { codes: ['finance.view'] } as const

/** What a console sees of what belongs to operators: a city nothing of those before its own. */
export const ownedWhere = ({ where, only }: Pick<Cities, 'where' | 'only'>): Owners => ({
  city_id: where,
  former_id: only === undefined ? ANY : undefined,
})

/** Whether a console sees what belongs to one operator, such as a bank account. */
export const seesOwned = ({ reaches, only }: Cities, { city_id, former_id }: Partial<Books>) =>
  reaches(city_id) && (former_id === undefined || only === undefined)

/** The former operator of its city for whom an order was split. */
export const formerOf = (db: Db, order_id: number) => db(settlements).find({ order_id })?.former_id

/** Whether a console sees the money of an order in its cities. */
export const seesMoneyOf = (db: Db, { only }: Pick<Cities, 'only'>, { id }: { id: number }) =>
  only === undefined || formerOf(db, id) === undefined

/** Whether a console sees a refund: that of an order in its cities, whose money it sees. */
export function seesRefund(
  db: Db,
  { has, only }: Cities,
  { order_id, mall_order_id = 0 }: { order_id?: number; mall_order_id?: number },
) {
  const goods = db(mallOrders).get(mall_order_id)
  const city_id = order_id ? db(serviceOrders).get(order_id)?.city_id : goods?.city_id
  const former_id = order_id ? formerOf(db, order_id) : goods?.former_id
  return has(city_id) && (only === undefined || former_id === undefined)
}

/** Days as "YYYY-MM-DD", both included. Without one that side is open. */
export interface DayRange {
  start?: string
  end?: string
}

/** The range that a request names with `start` and `end`, or under other names. */
export function rangeOf(query: URLSearchParams, names = ['start', 'end']): DayRange {
  const [start, end] = names.map((name) => query.get(name)?.trim() || undefined)
  if ([start, end].some((day) => day && !isDay(day))) {
    throw new Refusal(400, 'BAD_DATE', '日期格式应为 YYYY-MM-DD')
  }
  return { start, end }
}

export const isWithin = ({ start = '', end = '9' }: DayRange, time: string) =>
  time.slice(0, 10) >= start && time.slice(0, 10) <= end

/** What one operator of a city has earned: the present one, or with `former_id` an earlier one. */
export interface Books {
  city_id: number
  former_id: number | undefined
}

/** Whose records: a handler's `cities.where`, or one city's id. */
export type CityFilter = Cities['where'] | number

/** Money also is one operator's. */
export type Whose = CityFilter | Owners

interface Owners {
  city_id: CityFilter
  former_id: number | undefined | typeof ANY
}

export const whereOf = (whose: Whose): Owners =>
  typeof whose === 'object' && 'former_id' in whose ? whose : { city_id: whose, former_id: ANY }

/** The books of whoever runs this city now. */
export const booksIn = (city_id: number): Books => ({ city_id, former_id: undefined })

/**
 * The search for the splits of a city and a range: each counts on the day on which it was written.
 */
export const splitsOf = (city_id: Whose, range: DayRange = {}) => ({
  where: whereOf(city_id),
  fits: ({ created_at }: Readonly<SettlementRecord>) => isWithin(range, created_at),
})

const splitBy = (add: (field: keyof Split) => number): Split => ({
  total_cents: add('total_cents'),
  hq_cents: add('hq_cents'),
  franchisee_cents: add('franchisee_cents'),
  caregiver_cents: add('caregiver_cents'),
  travel_cents: add('travel_cents'),
})

export const sumOfSplits = (splits: Split[]) =>
  splitBy((field) => splits.reduce((sum, one) => sum + one[field], 0))

/**
 * The totals of every finance screen and export. They are net of reversals: `total_cents` is
 * "结算总额" wherever that stands. `only` narrows them, to a business line or a caregiver.
 */
export function sumsOf(
  db: Db,
  city_id: Whose,
  range: DayRange = {},
  only: (record: Readonly<SettlementRecord>) => boolean = () => true,
) {
  const { where, fits } = splitsOf(city_id, range)
  const counts = (one: SettlementRecord) => fits(one) && only(one)
  const isReversal = (one: SettlementRecord) => one.settle_status === 'reversed' && counts(one)
  const reversed_count = db(settlements).count(where, isReversal)
  return {
    ...splitBy((field) => db(settlements).sum((one) => one[field], where, counts)),
    /** The orders that were split. */
    split_count: db(settlements).count(where, counts) - reversed_count,
    reversed_count,
    /** What refunds have taken back, as a positive amount. */
    reversed_cents: 0 - db(settlements).sum(({ total_cents }) => total_cents, where, isReversal),
  }
}

/** Completed orders without a split. A hospital's never gets one: it is settled by the month. */
export function unsplitOrders(db: Db, city_id: CityFilter, range: DayRange = {}) {
  const splits = db(settlements)
  return db(serviceOrders).list(
    { city_id, status: 'completed' },
    (order) =>
      !isHospitals(order) &&
      isWithin(range, order.reported_at ?? order.created_at) &&
      splits.count({ order_id: order.id }) === 0,
  )
}
