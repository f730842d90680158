import type { CarePlanItem } from '@/domain/care-plans/care-plan'
import { localTime } from '../core/clock'
import type { Scene } from '../core/levers'
import { earlierVersions, monthOf, plans } from './plan-record'

// What staff do to plans.

type Drawn = { items: Omit<CarePlanItem, 'id'>[]; remark?: string }

const numbered = (items: Drawn['items']) => items.map((item, at) => ({ ...item, id: at + 1 }))

export function issuePlan({ db, now }: Scene, plan: Drawn & { elderId: number; month?: string }) {
  const { elderId, month: planMonth = monthOf(now), items, remark } = plan
  if (db(plans).find({ elderId, planMonth })) throw new Error(`${planMonth} has its plan already`)
  return db(plans).insert({
    elderId,
    planMonth,
    version: 1,
    status: 'pending_confirm',
    createdByName: '周敏',
    items: numbered(items),
    remark,
  })
}

/** The version so far is kept, and the family has to sign again. */
export function adjustPlan({ db, now }: Scene, changes: Drawn & { id: number }) {
  const plan = db(plans).get(changes.id)
  if (!plan) throw new Error(`No plan ${changes.id}`)
  const { id, version, items, remark } = plan
  db(earlierVersions).insert({ planId: id, version, items, remark, archivedAt: localTime(now) })
  return db(plans).update(id, {
    version: version + 1,
    status: 'pending_confirm',
    items: numbered(changes.items),
    remark: changes.remark ?? remark,
  })
}
