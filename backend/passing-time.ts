import { drawDuePictures } from './auth/captcha-pool'
import { forgetGone } from './auth/deleted-accounts'
import { warnOfExpiry } from './caregiver/qualify/expiry-warnings'
import { repeatActivities } from './catalog/activities'
import type { Db } from './core/store'
import { closeUnpaidOrders } from './mall/order-moves'
import { runActivities } from './orders/activity-orders'
import { followFamilies } from './orders/moved-home'
import { seekCaregivers } from './orders/search'
import { seeToNeeds } from './orders/see-to-needs'
import { noteStops } from './orders/stopped'
import { seeToUndone } from './orders/undone'
import { endUnpayable, receiveLatePayments } from './payments/payments'
import { raiseByClock } from './quality/alerts'
import { endLeftVoiceCalls } from './support/calls'
import { endLeftPrivacyCalls } from './support/privacy-calls'
import { noteFirstCities } from './users/family-city'

/** What happens by itself. It has happened before any request is handled, so no handler asks. */
export function passTime(db: Db, now: number) {
  // The first: a payment that has come in time saves its order, and has caregivers asked.
  receiveLatePayments(db, now)
  closeUnpaidOrders(db, now)
  endUnpayable(db, now)
  runActivities(db, now)
  repeatActivities(db, now)
  followFamilies(db, now)
  noteStops(db, now)
  seekCaregivers(db, now)
  seeToNeeds(db, now)
  seeToUndone(db, now)
  raiseByClock(db, now)
  endLeftVoiceCalls(db, now)
  endLeftPrivacyCalls(db, now)
  warnOfExpiry(db, now)
  drawDuePictures(db, now)
  noteFirstCities(db, now)
  forgetGone(db, now)
}
