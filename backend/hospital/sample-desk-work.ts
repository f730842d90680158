import { catalogItems } from '../catalog/items'
import { accounts } from '../core/auth'
import { DAY, localDate, localTime } from '../core/clock'
import type { Scene } from '../core/levers'
import { orgs } from '../core/orgs'
import { scopeOf } from '../core/scope'
import { scan } from './alerts'
import { medicalSettlements } from './figures'
import { addOwnItem } from './items'
import { incidents } from './quality'
import { addMedicalOrders } from './sample-work-orders'
import { settleMonth } from './settlements'
import { workOrders } from './work-order-record'

const ITEMS = [
  ['hospital', '糖尿病足评估与护理', 168, '评估足部皮肤与感觉，清洁护理，并指导家属日常照看'],
  ['hospital', '术后康复上门指导', 198, '按出院小结评估恢复情况，指导功能锻炼与居家防护'],
  ['hospital-wuhou', '慢病用药上门指导', 128, '核对在用药品，测量血压血糖，整理每日用药清单'],
] as const

/** What the hospitals have done at their desks: own items, a scan, incidents, settlements. Once only. */
export function addHospitalDeskWork({ db, now }: Scene) {
  addMedicalOrders({ db, now })
  if (db(incidents).count()) return
  for (const [username, name, price, description] of ITEMS) {
    const caller = db(accounts).find({ role: 'admin', username })!
    const body = {
      name,
      price,
      description,
      duration_min: 60,
      tab_key: 'medical',
      service_form: 'onsite',
      risk_level: 'low',
      order_required: 'none',
      contraindication: '急性感染、发热或病情不稳定时不适用',
      consent_note: '服务中如有不适请立即告知护士，必要时就医',
    }
    const { id } = addOwnItem(
      { db, now, caller, body },
      db(orgs).get(Number(caller.profile.org?.id))!,
    )
    db(catalogItems).update(id, { status: 'on' })
  }

  const institutions = scopeOf('provider_org_id', 'all')
  scan({ db, now, institutions })

  const lastDayBefore = (time: number) => time - Number(localDate(time).slice(8)) * DAY
  const settle = (time: number) => settleMonth({ db, institutions }, localDate(time).slice(0, 7))
  settle(lastDayBefore(lastDayBefore(now)))
  for (const { id } of db(medicalSettlements).list()) {
    db(medicalSettlements).update(id, { status: 'settled' })
  }
  settle(lastDayBefore(now))

  for (const provider_org_id of [3, 4]) {
    const work = db(workOrders).last({ provider_org_id, status: 'completed' })!
    const at = localTime(work.reached.completed!)
    db(incidents).insert({
      provider_org_id,
      medical_order_id: work.id,
      patient_id: work.patient_id,
      type: 'skin_injury',
      status: 'open',
      occurred_at: at,
      created_at: at,
      description: '揭除敷料时局部皮肤轻微破损，已消毒处理并告知家属',
      reporter: work.nurse_name ?? '',
    })
  }
}
