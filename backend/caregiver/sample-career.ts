import { accounts } from '../core/auth'
import type { Scene } from '../core/levers'
import { ACCEPTED, addFamily, DONE, ITEMS, playStory } from '../orders/desk/busy-days'
import { serviceOrders } from '../orders/order-record'

const CAREGIVER = '13800000103'
const ORDERS = 45

/** Gives 李桂香 the orders of some weeks, three pages of them. No seed: few tests need them. Once only. */
export function addCareer({ db, now }: Scene) {
  const caregiver = db(accounts).find({ role: 'caregiver', phone: CAREGIVER })
  if (!caregiver || db(serviceOrders).count({ caregiver_id: caregiver.id }) >= ORDERS) return
  const families = ['钱淑华', '冯德才', '韩玉珍'].map((name, at) => addFamily(db, 0, at + 5, name))
  for (let left = ORDERS; left > 0; left--) {
    // Counted from today's noon: at nine or at two.
    const hours = -(left + 4) * 24 + (left % 2 ? -3 : 2)
    const people = { family: families[left % 3]!, caregiver: CAREGIVER }
    const items = ITEMS[left % ITEMS.length]!
    if (left % 15 === 3) playStory({ db, now }, [hours, ACCEPTED, 'callOff'], people, items)
    else playStory({ db, now }, [hours, DONE], people, items)
  }
}
