import type { Db } from '../core/store'
import { mallSumsOf } from './mall-finance'
import { type DayRange, sumsOf, type Whose } from './sums'

/** What services and goods have brought in together, and whose it is. */
export function takingsOf(db: Db, whose: Whose, range: DayRange = {}) {
  const served = sumsOf(db, whose, range)
  const goods = mallSumsOf(db, whose, range)
  return {
    served,
    goods,
    count: served.split_count + goods.count,
    total_cents: served.total_cents + goods.total_cents,
    hq_cents: served.hq_cents + goods.hq_cents,
  }
}
