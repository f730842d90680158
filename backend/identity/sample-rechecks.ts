import { caregiverWith, changeRecord } from '../caregiver/record'
import { DAY, HOUR } from '../core/clock'
import type { Scene } from '../core/levers'
import { addBusyDays } from '../orders/desk/busy-days'
import { rechecks, recheckTasks } from './recheck-state'

const VIDEO = { videoKey: '/sample/recheck.webm', actions: ['nod', 'shake'] }

/** Re-checks and tasks of the busy days' caregivers: one video waits in each city. Once only. */
export function addRecheckCases(scene: Scene) {
  const { db, now } = scene
  addBusyDays(scene)
  const of = (phone: string) => ({ accountId: caregiverWith(db, phone).id })
  const zhou = of('13800000121')
  const yang = of('13800000122')
  const tan = of('13800000131')
  const ran = of('13800000132')
  if (db(rechecks).find(zhou)) return

  const judged = (at: number) => ({ ...VIDEO, orders: 5, at, reviewedAt: at, reviewedBy: '严正' })
  const reason = '画面过暗，看不清面部'
  db(rechecks).insert({ ...yang, ...judged(now - 2 * DAY), status: 'rejected', reason })
  db(rechecks).insert({ ...yang, ...judged(now - DAY), status: 'approved' })
  db(rechecks).insert({ ...tan, ...VIDEO, orders: 5, status: 'pending', at: now - 3 * HOUR })
  db(rechecks).insert({ ...zhou, ...VIDEO, orders: 2, status: 'pending', at: now - HOUR })
  changeRecord(db, tan.accountId, { ordersSinceRecheck: 5 })
  changeRecord(db, zhou.accountId, { ordersSinceRecheck: 2 })

  const task = (reason: string, hoursAgo: number) =>
    ({ reason, hours: 24, at: now - hoursAgo * HOUR, status: 'pending' }) as const
  db(recheckTasks).insert({ ...yang, ...task('例行周期复检', 60), status: 'completed' })
  db(recheckTasks).insert({ ...ran, ...task('家属反映上门人员与照片不符', 30) })
  db(recheckTasks).insert({ ...zhou, ...task('服务安全抽查', 5) })
}
