import { adjustments, balanceOf, settlements } from '../caregiver/money/books'
import { ledgerOf } from '../caregiver/money/ledger'
import { isInReview, withdrawals } from '../caregiver/money/withdrawal-record'
import { accounts } from '../core/auth'
import type { Scene } from '../core/levers'
import { cents } from '../core/money'
import { orgs } from '../core/orgs'
import { ANY } from '../core/store'
import { serviceOrders } from '../orders/order-record'
import { payments } from '../payments/payment-record'
import { refunds } from '../payments/refunds'
import { reversalOf } from './splits'
import { sumOf, sumsOf } from './sums'

/** Tells what does not agree, a line each. */
type Rule = (scene: Scene) => string[]

const differs = (what: string, one: number, other: number) =>
  one === other ? [] : [`${what}: ${one} ≠ ${other}`]

const added = (amounts: number[]) => amounts.reduce((sum, amount) => sum + amount, 0)

const sharesMakeTheTotal: Rule = ({ db }) =>
  db(settlements)
    .list()
    .flatMap(({ clearing_no, hq_cents, franchisee_cents, caregiver_cents, ...one }) => {
      const shares = [hq_cents, franchisee_cents, caregiver_cents]
      const holdsTravel = Math.abs(caregiver_cents) >= Math.abs(one.travel_cents)
      return [
        ...differs(`${clearing_no}, shares and total`, added(shares), one.total_cents),
        ...(shares.every(Number.isInteger) ? [] : [`${clearing_no}: a part of a cent`]),
        ...(holdsTravel ? [] : [`${clearing_no}: the travel subsidy was shared`]),
      ]
    })

const reversalsMakeTheirRefunds: Rule = ({ db }) =>
  db(settlements)
    .list({ settle_status: 'reversed' })
    .flatMap(({ clearing_no, refund_id = 0, total_cents }) => {
      const refund = db(refunds).get(refund_id)
      const net = refund?.status === 'approved' && reversalOf(db, refund)?.net
      if (!net) return [`${clearing_no}: no refund was paid for it`]
      return [
        ...differs(`${clearing_no}, reversal and refund`, -total_cents, cents(refund.amount)),
        ...(Object.values(net).some((kept) => kept < 0) ? [`${clearing_no}: a party below 0`] : []),
      ]
    })

/** Such an order holds no money that is still to be split. */
const HOLDS_NOTHING = ['pending_payment', 'cancelled', 'refunded', 'completed']

const paymentsAreAccountedFor: Rule = ({ db }) => {
  const amountOf = ({ amount }: { amount: number }) => cents(amount)
  const orders = db(serviceOrders).list()
  const brought = added(orders.map(({ series }) => series?.brought_cents ?? 0))
  const passedOn = added(orders.map(({ series }) => series?.passed_on_cents ?? 0))
  return [
    ...differs('Monthly packages, passed on and brought', passedOn, brought),
    ...orders.flatMap(({ id: order_id, order_no, status, series, total_amount = 0 }) => {
      const carried = (series?.brought_cents ?? 0) - (series?.passed_on_cents ?? 0)
      const paid = db(payments).sum(amountOf, { order_id, status: 'paid' }) + carried
      const paidBack = db(refunds).sum(amountOf, { order_id, status: 'approved' })
      const split = sumOf(db(settlements).list({ order_id })).total_cents
      const unsplit = HOLDS_NOTHING.includes(status) ? 0 : cents(total_amount)
      return differs(`${order_no}, paid and accounted for`, paid, paidBack + split + unsplit)
    }),
  ]
}

const balancesFollowTheRecords: Rule = ({ db }) =>
  db(accounts)
    .list({ role: 'caregiver' })
    .flatMap(({ id: caregiver_id, phone }) => {
      const { balance, frozen, available } = balanceOf(db, caregiver_id)
      const amounts = (records: { amount_cents: number }[]) =>
        added(records.map(({ amount_cents }) => amount_cents))
      const asked = db(withdrawals).list({ caregiver_id })
      const expected =
        sumOf(db(settlements).list({ caregiver_id })).caregiver_cents +
        amounts(db(adjustments).list({ caregiver_id })) -
        amounts(asked.filter(({ status }) => status === 'approved'))
      const ledgerEnd = cents(Number(ledgerOf(db, caregiver_id)[0]?.balance_after ?? 0))
      return [
        ...differs(`${phone}, balance and records`, balance, expected),
        ...differs(`${phone}, balance and her ledger's last line`, balance, ledgerEnd),
        ...differs(`${phone}, frozen and under review`, frozen, amounts(asked.filter(isInReview))),
        ...differs(`${phone}, available`, available, expected - frozen),
      ]
    })

const citiesMakeTheCountry: Rule = ({ db }) => {
  const country = sumsOf(db, ANY)
  const cities = db(orgs).list({ level: 'city' })
  return Object.entries(sumOf(cities.map(({ id }) => sumsOf(db, id)))).flatMap(([field, sum]) =>
    differs(`${field}, cities and country`, sum, country[field as keyof typeof country]),
  )
}

const RULES: Rule[] = [
  sharesMakeTheTotal,
  reversalsMakeTheirRefunds,
  paymentsAreAccountedFor,
  balancesFollowTheRecords,
  citiesMakeTheCountry,
]

/** The auditor: throws with all that does not agree to the cent. Tests and journeys end with it. */
export function checkBooks(scene: Scene) {
  const faults = RULES.flatMap((rule) => rule(scene))
  if (faults.length > 0) throw new Error(`The books do not agree:\n${faults.join('\n')}`)
}
