import { examRecordsArea } from '../academy/exam-records'
import { deletion } from '../auth/deletion'
import { passwordHash } from '../auth/login'
import { sampleAccounts } from '../auth/sample-accounts'
import { seedPlans } from '../care-plans/sample-plans'
import { careWorkersArea } from '../caregiver/care-workers'
import { openOrders } from '../caregiver/sample-open-orders'
import { standing } from '../caregiver/standing'
import { Refusal } from '../core/answer'
import { accounts } from '../core/auth'
import type { Area } from '../core/platform'
import type { Db, Store } from '../core/store'
import { addresses } from '../family/address-book'
import { placeAddressesAnew, serviceAddresses } from '../family/addresses'
import { assessments } from '../family/assessments'
import { businessProfiles } from '../family/business-profiles'
import { familyElders } from '../family/elders'
import { secondFamily } from '../family/second-family'
import { recogniseHousekeepers } from '../housekeeping/providers/her-account'
import { familyVerification } from '../identity/family-verification'
import { cityOf } from '../location/geography'
import { seedUnsettledOrders } from '../orders/sample-orders'

type Seed = NonNullable<Area['seed']>

/** Their seeds write nothing that a reset preserves or voids. */
const PEOPLE = [
  deletion,
  familyVerification,
  familyElders,
  addresses,
  secondFamily,
  assessments,
  businessProfiles,
  careWorkersArea,
  standing,
  examRecordsArea,
]

/**
 * What the sample people have under way. It follows the catalogue and the settings as they stand
 * now, which may refuse it.
 */
const BUSINESS: (Seed | undefined)[] = [
  (db, { now }) => seedPlans(db, now),
  (db, { now }) =>
    seedUnsettledOrders(db, db(accounts).find({ role: 'family', phone: '13800000001' })!, now),
  openOrders.seed,
  recogniseHousekeepers,
]

/** Adds the sample families and caregivers again, and what they have under way. */
export function seedAgain(db: Db, scene: Parameters<Seed>[1], transact: Store['transact']) {
  for (const account of sampleAccounts) {
    if (account.role !== 'admin') db(accounts).insert({ ...account, passwordHash })
  }
  for (const area of PEOPLE) area.seed?.(db, scene)
  // The cities were opened before these addresses came.
  for (const { region_code } of db(serviceAddresses).list()) {
    placeAddressesAnew(db, cityOf(region_code)?.code ?? '')
  }
  for (const seed of BUSINESS) {
    try {
      transact((inner) => seed?.(inner, scene))
    } catch (error) {
      // A service taken off sale must not make every reset fail: its samples are left out.
      if (!(error instanceof Refusal)) throw error
    }
  }
}
