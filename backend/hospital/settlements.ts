import type { MedicalSettlement } from '@/hospital/money/money-types'
import { badField } from '../core/answer'
import { accounts } from '../core/auth'
import { isDay, localDate } from '../core/clock'
import { staffName } from '../core/guard'
import type { Scene } from '../core/levers'
import { yuan } from '../core/money'
import { orgs } from '../core/orgs'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import type { Institutions } from '../core/scope'
import type { Db } from '../core/store'
import { cityRateFor } from '../finance/share-rules'
import { refunds } from '../payments/refunds'
import { medicalSettlements, revenueCents, worksGrouped } from './figures'
import { workOrders } from './work-order-record'

const PATH = '/api/v1/hospital/medical-risk/settlements'
const KEEPERS = { codes: ['medical.settlement.view'] }

const FIELDS = [
  'id',
  'provider_org_id',
  'settlement_cycle',
  'nurse_id',
  'order_count',
  'status',
] as const

export const hospitalSettlements: Area = {
  name: 'hospital-settlements',
  routes(api) {
    api.get(PATH, KEEPERS, ({ db, institutions }) => {
      const where = { provider_org_id: institutions.where } as const
      const { list } = db(medicalSettlements).page({ where })
      return {
        rows: list.map(
          (one): MedicalSettlement => ({
            ...pick(one, FIELDS),
            nurse_name: nurseOf(db, one.nurse_id),
            org_name: db(orgs).get(one.provider_org_id)?.name,
            payable_amount: yuan(one.payable_cents),
            platform_commission: yuan(one.commission_cents),
          }),
        ),
      }
    })

    api.post(`${PATH}/generate`, { ...KEEPERS, action: '生成医疗结算台账' }, (call) => {
      const { cycle } = call.body
      if (typeof cycle !== 'string' || !/^\d{4}-\d\d$/.test(cycle) || !isDay(`${cycle}-01`)) {
        throw badField('结算周期须为 YYYY-MM 格式的月份')
      }
      const createdCount = settleMonth(call, cycle)
      call.logAs(`${cycle}：${createdCount} 条`)
      return { createdCount }
    })
  },
}

function nurseOf(db: Db, id?: number) {
  const account = db(accounts).get(id ?? 0)
  return account && staffName(account)
}

/**
 * Settles a month: one record for each nurse with completed work that is not settled yet. Gives
 * their number. The platform's commission is what headquarters has set for the city.
 */
export function settleMonth(
  { db, institutions }: { db: Db; institutions: Institutions },
  cycle: string,
) {
  const due = db(workOrders)
    .list(
      { provider_org_id: institutions.where, status: 'completed' },
      ({ settlement_id, reached }) =>
        !settlement_id && localDate(reached.completed!).startsWith(cycle),
    )
    // A record never changes: what may still be paid back waits for that decision.
    .filter(({ order_id }) => !db(refunds).find({ order_id, status: 'confirmed' }))
  const groups = worksGrouped(due, (work) => `${work.provider_org_id} ${work.nurse_id}`)
  for (const works of groups) {
    const kept = revenueCents(db, works)
    const rate = cityRateFor(db, works[0]?.city_id, 'medical')
    const commission_cents = Math.round((kept * rate) / 100)
    const { id: settlement_id } = db(medicalSettlements).insert({
      ...pick(works[0], ['provider_org_id', 'city_id', 'nurse_id']),
      settlement_cycle: cycle,
      order_count: works.length,
      status: 'pending',
      commission_cents,
      payable_cents: kept - commission_cents,
    })
    for (const { id } of works) db(workOrders).update(id, { settlement_id })
  }
  return groups.length
}

/** Plays the platform's finance, which transfers what a settlement record says. */
export const payMedicalSettlement = ({ db }: Scene, id: number) =>
  void db(medicalSettlements).update(id, { status: 'settled' })
