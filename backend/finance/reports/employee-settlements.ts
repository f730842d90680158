import { ownCaregiver } from '../../caregiver/desk/caregiver-rows'
import type { Account } from '../../core/auth'
import { minuteOf } from '../../core/clock'
import { yuan } from '../../core/money'
import { pageOf } from '../../core/paging'
import type { Area } from '../../core/platform'
import { SpreadsheetAnswer } from '../../core/spreadsheet'
import type { Db } from '../../core/store'
import { FINANCE_READERS, type Range, rangeOf } from '../sums'
import { paidCaregivers, payOf, payRowOf } from './employee-pay'
import { type Asked, FINANCE, withTotals } from './sheets'

const PATH = `${FINANCE}/employee-settlements`

const periodOf = (query: URLSearchParams) => rangeOf(query, ['startAt', 'endAt'])

export const employeeSettlements: Area = {
  name: 'employee-settlements',
  routes(api) {
    api.get(PATH, FINANCE_READERS, ({ db, cities, query }) => {
      const range = periodOf(query)
      const all = paidCaregivers(db, cities, range)
      const list = pageOf(all, query).list.map((one) => payRowOf(db, one, range))
      return { list, total: all.length }
    })

    api.get(`${PATH}/export`, FINANCE_READERS, (call) => {
      const range = periodOf(call.query)
      const asked = caregiversAsked(call, range)
      const sheets = [paySheet(call.db, asked, range)]
      if (call.query.get('caregiverId')) sheets.unshift(linesSheet(call.db, asked, range))
      return new SpreadsheetAnswer(...sheets)
    })

    api.get(`${PATH}/:id`, FINANCE_READERS, (call) =>
      payOf(call.db, ownCaregiver(call, call.params.id), periodOf(call.query)),
    )
  },
}

/** The one that `caregiverId` names, or all of the range. */
export function caregiversAsked(asked: Asked, range: Range) {
  const id = asked.query.get('caregiverId')
  return id ? [ownCaregiver(asked, id)] : paidCaregivers(asked.db, asked.cities, range)
}

const STATUS_WORDS: Record<string, string> = {
  pending_settle: '待结算',
  pending_approval: '待审批',
  pending_payout: '待打款',
  paid: '已提现',
  failed: '提现失败',
}

export function paySheet(db: Db, caregivers: Account[], range: Range) {
  const head = [
    '护理员',
    '手机号',
    '城市',
    '机构',
    '状态',
    '本期单量',
    '总时长(分)',
    '应发',
    '扣款',
    '代扣代缴',
    '实发',
    '卡号',
    '开户行',
  ]
  const rows = caregivers
    .map((account) => payRowOf(db, account, range))
    .map((one) => [
      one.name,
      one.phone_masked,
      one.city_name,
      one.org_name,
      STATUS_WORDS[one.payout_status],
      one.service_count,
      one.total_duration_min,
      ...[one.gross_cents, one.deduct_cents, one.tax_social_cents, one.net_cents].map(yuan),
      one.bank_masked,
      one.bank_name,
    ])
  return { name: '员工结算清单', rows: withTotals(head, rows) }
}

export function linesSheet(db: Db, caregivers: Account[], range: Range) {
  const head = [
    '护理员',
    '订单号',
    '服务项目',
    '服务时间',
    '时长(分)',
    '订单原价',
    '基础服务费',
    '夜间加价',
    '节假日加价',
    '退款扣回',
    '实得',
  ]
  const rows = caregivers.flatMap((account) => {
    const { caregiver, orders } = payOf(db, account, range)
    return orders.map(({ surcharges, deductions, ...line }) => [
      caregiver.name,
      line.order_no,
      line.service_name,
      minuteOf(line.service_time),
      line.duration_min,
      // An order's price is added up once, not again with its refund.
      line.settle_status === 'reversed' ? null : yuan(line.order_total_cents),
      ...[line.base_cents, surcharges.night_cents, surcharges.holiday_cents].map(yuan),
      ...[deductions.refund_clawback_cents, line.actual_cents].map(yuan),
    ])
  })
  return { name: '逐单明细', rows: withTotals(head, rows) }
}
