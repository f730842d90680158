import type { Named } from '@/hospital/shown'
import type { Db } from '../core/store'
import { elders } from '../family/elders'
import { serviceOrders } from '../orders/order-record'
import { workOrders } from './work-order-record'

/** What staff read in the place of numbers: the services of a work order, and its patient. */
export function namesOf(
  db: Db,
  about: { medical_order_id?: number | null; patient_id?: number | null },
): Named {
  const work = db(workOrders).get(about.medical_order_id ?? 0)
  const elder = db(elders).get(about.patient_id ?? work?.patient_id ?? 0)
  return {
    item_names: work?.item_names,
    // A profile that its family has deleted lives on in the order.
    patient_name: elder?.name ?? (work && db(serviceOrders).get(work.order_id)?.elder?.name),
  }
}
