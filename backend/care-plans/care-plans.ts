import type { CarePlanStatus } from '@/domain/care-plans/care-plan'
import type { Area } from '../core/platform'
import { among } from '../core/store'
import { serviceOrders } from '../orders/order-record'
import { seedRules } from './compliance'
import { askedMonth, plans, withFigures } from './plan-record'
import { seedPlans } from './sample-plans'

/** What the family has signed. */
const AGREED: CarePlanStatus[] = ['confirmed', 'executing', 'completed']

export const carePlans: Area = {
  name: 'care-plans',
  routes(api) {
    api.get('/api/v1/caregiver/care-plans', 'caregiver', ({ db, caller, query, now }) => {
      const planMonth = askedMonth(query, now)
      // Accepting is not serving: anybody could take an order, read the plan and give it back.
      const familyOf = new Map(
        db(serviceOrders)
          .list({ caregiver_id: caller.id }, ({ start_time }) => start_time !== undefined)
          .flatMap(({ elder_ids = [], accountId }) =>
            elder_ids.map((id) => [id, accountId] as const),
          ),
      )
      const shown = db(plans).list({
        elderId: among([...familyOf.keys()]),
        planMonth,
        status: among(AGREED),
      })
      return { rows: shown.map((plan) => withFigures(db, plan, familyOf.get(plan.elderId)!, now)) }
    })
  },
  seedsAfter: ['catalog', 'family-elders', 'second-family'],
  seed(db, { now }) {
    seedRules(db)
    seedPlans(db, now)
  },
}
