import { addApplicants } from '../caregiver/desk/sample-applicants'
import { SPECIMEN } from '../caregiver/qualify/sample-papers'
import { articles } from '../content/article-record'
import { contentComments } from '../content/interactions'
import { accounts } from '../core/auth'
import { DAY, HOUR, localDate, localTime, MINUTE } from '../core/clock'
import { staffName } from '../core/guard'
import type { Scene } from '../core/levers'
import { operationLog } from '../core/operation-log'
import { ownerIn } from '../core/orgs'
import { generatePeriod } from '../finance/cities/periods'
import { hqCertificates } from '../grants/headquarters'
import { addMallOrders } from '../mall/sample-orders'
import { addBusyDays } from '../orders/desk/busy-days'
import { serviceOrders } from '../orders/order-record'
import { callAbout, voiceCalls } from '../support/calls'

const CHENGDU = 1
const CHONGQING = 2

const ARTICLE = {
  title: '成都入冬：陪老人晒太阳的四个提醒',
  summary: '盆地的晴天不多，出太阳时别错过。',
  body: '- 上午十点以后再出门\n- 晒后背，不直晒眼睛\n- 每次二十分钟左右\n- 回家后喝一杯温水',
}

const HQ_CERTIFICATES = [
  { title: '营业执照', certNo: '91510100MA6SAMPLE9' },
  { title: '养老服务机构备案', certNo: '川养备2026001' },
  { title: '增值电信业务经营许可证', certNo: '川B2-20260012' },
]

/** What the other samples leave out, so that both cities' consoles are filled. Once only. */
export function addOfficeWork(scene: Scene) {
  const { db, now } = scene
  if (db(articles).find({ title: ARTICLE.title })) return
  addBusyDays(scene)
  const family = (phone: string) => db(accounts).find({ role: 'family', phone })!
  const log = (username: string, action: string, description: string, at: number) => {
    const staff = db(accounts).find({ role: 'admin', username })!
    const by = { accountId: staff.id, admin_name: staffName(staff) }
    db(operationLog).insert({ ...by, action, description, city_id: CHENGDU, at })
  }

  for (const one of HQ_CERTIFICATES) db(hqCertificates).insert({ ...one, photoKey: SPECIMEN })

  const { id: _, ...model } = db(articles).find({ city_id: CHONGQING })!
  const written = localTime(now - 2 * DAY)
  const article = db(articles).insert({
    ...model,
    ...ARTICLE,
    ...ownerIn(db, CHENGDU),
    earlier_reads: 238,
    created_at: written,
    updated_at: written,
  })
  log('chengdu', '新建文章', ARTICLE.title, now - 2 * DAY)
  db(contentComments).insert({
    content_type: 'article',
    content_id: article.id,
    root_id: 0,
    status: 'pending',
    accountId: family('13700001002').id,
    content: '隔着玻璃晒有用吗？',
    at: now - 3 * HOUR,
  })

  const month = localDate(now).slice(0, 7)
  generatePeriod(scene, ownerIn(db, CHENGDU), month, '钱敏')
  log('hq-finance', '加盟商出账', `成都 ${month}`, now)

  const visit = db(serviceOrders).last(
    { city_id: CHONGQING, status: 'completed' },
    ({ arrived_at }) => !!arrived_at,
  )!
  db(voiceCalls).insert({
    ...callAbout(db, visit, 'caregiver'),
    startedAt: Date.parse(visit.arrived_at!) - 8 * MINUTE,
    status: 'completed',
    duration: 26,
    recording: 'done',
  })

  addApplicants(scene, undefined)
  const applicant = db(accounts).find({ role: 'caregiver', phone: '13800000176' })!
  db(accounts).update(applicant.id, { profile: { ...applicant.profile, status: 'pending_review' } })

  const home = { province: '重庆市', city: '重庆市', district: '渝中区', detail: '民权路28号12-3' }
  addMallOrders(scene, family('13700002003'), { ...home, contact_name: '刘晓渝' })
}
