import type { ElderArchive, ElderRow } from '@/console/elders/archives/archive-types'
import { RECORD_KEEPERS } from '@/console/shell/rights'
import { Answer, Refusal } from '../../core/answer'
import { accounts, type Caller } from '../../core/auth'
import { ADMINS, staffName } from '../../core/guard'
import { maskedIdCardNo } from '../../core/masks'
import { operationLog } from '../../core/operation-log'
import { pick } from '../../core/pick'
import type { Area } from '../../core/platform'
import type { Cities } from '../../core/scope'
import type { Db } from '../../core/store'
import { refuseOutdated, versionOf } from '../../core/versions'
import { serviceOrders } from '../../orders/order-record'
import { type Elder, elders } from '../elders'
import { conclude, conclusionDays, conclusionText, tellFamily } from './conclusion'
import { deskElder, elderInLog, isListed, keeperOf } from './desk-elder'

const PATH = '/api/v1/admin/elders'
const NO_STORE = { 'cache-control': 'no-store' }
const LEVELS: unknown[] = [null, 0, 1, 2, 3, 4, 5]
/** What a save replaces as a whole. */
const CONCLUSION = ['disability_level', 'assessment_date', 'assessment_expiry'] as const

/** The records that families keep, as staff read them. Of all that, staff write the conclusion. */
export const elderArchives: Area = {
  name: 'elder-archives',
  routes(api) {
    api.get(PATH, RECORD_KEEPERS, (call) => {
      const idCard = call.query.get('idCardFilter')
      const level = call.query.get('disabilityLevel')
      const { list } = call.db(elders).page({
        fits: (elder) =>
          idCard !== (elder.id_card_no ? 'missing' : 'has') &&
          (!level || level === String(elder.disability_level)) &&
          isListed(call, elder, elder.id_card_no),
      })
      return { rows: list.map((elder) => elderRow(call.db, elder)) }
    })

    api.get(`${PATH}/:id`, RECORD_KEEPERS, (call) => {
      const { db, may, params } = call
      const elder = deskElder(call, params.id)
      const { id, accountId } = elder
      const isWhole = may(ADMINS) && !!elder.id_card_no
      if (isWhole) logDisclosure(call, elder, '查看老人身份证号')
      const orders = db(serviceOrders).list({ accountId }, (one) => !!one.elder_ids?.includes(id))
      const archive: ElderArchive = {
        ...elderRow(db, elder),
        version: versionOf(pick(elder, CONCLUSION)),
        ...pick(elder, [
          'height_weight',
          'mobility',
          'toilet_care',
          'medical_history',
          'allergy_history',
          'medications',
          'care_taboos',
          'diet_notes',
          'special_care',
          'emergency_contact',
          'barrier_free',
        ]),
        can_view_full_id_card: isWhole,
        id_card_no: isWhole ? elder.id_card_no : undefined,
        user_phone: db(accounts).get(accountId)?.phone,
        order_count: orders.length,
        done_count: orders.filter(({ status }) => status === 'completed').length,
      }
      return new Answer(200, archive, NO_STORE)
    })

    api.get(`${PATH}/:id/id-card`, RECORD_KEEPERS, (call) => {
      const elder = deskElder(call, call.params.id)
      if (!elder.id_card_no) throw new Refusal(404, 'NO_ID_NUMBER', '该档案尚未登记身份证号')
      logDisclosure(call, elder, '复制老人身份证号')
      return new Answer(200, { id_card: elder.id_card_no }, NO_STORE)
    })

    api.post(
      `${PATH}/:id/disability-assessment`,
      { ...RECORD_KEEPERS, action: '修改失能评估结论' },
      (call) => {
        const { params, body, logAs } = call
        const elder = deskElder(call, params.id)
        refuseOutdated(call.request, pick(elder, CONCLUSION))
        const level = body.disabilityLevel
        if (!LEVELS.includes(level)) throw new Refusal(400, 'BAD_LEVEL', '失能等级需为 0-5 级')
        const days = conclusionDays(call, body.assessmentDate, body.assessmentExpiry)
        const text = conclusionText(conclude(call, elder, level as number | null, days))
        if (text !== conclusionText(elder)) tellFamily(call, elder, '失能评估结论已更新', text)
        logAs(`${elderInLog(elder)}：${level === null ? '待评估' : `${level}级`}`)
        return { ok: true }
      },
    )
  },
}

const elderRow = (db: Db, elder: Elder): ElderRow => ({
  ...pick(elder, ['id', 'name', 'age', 'gender', 'care_level', 'created_at', ...CONCLUSION]),
  ...keeperOf(db, elder),
  has_id_card: !!elder.id_card_no,
  id_card_masked: elder.id_card_no && maskedIdCardNo(elder.id_card_no),
})

type Reader = { db: Db; now: number; caller: Caller; cities: Cities }

/**
 * Logs that a whole ID number was shown. The guard logs only writes, and this leaves through a
 * read.
 */
function logDisclosure({ db, now, caller, cities }: Reader, elder: Elder, action: string) {
  db(operationLog).insert({
    accountId: caller.id,
    admin_name: staffName(caller),
    action,
    description: elderInLog(elder),
    city_id: cities.only,
    at: now,
  })
}
