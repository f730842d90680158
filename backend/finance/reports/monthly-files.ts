import { settlements } from '../../caregiver/money/books'
import { withdrawals } from '../../caregiver/money/withdrawal-record'
import { Refusal } from '../../core/answer'
import { isMonth, minuteOf } from '../../core/clock'
import { yuan } from '../../core/money'
import { orgs } from '../../core/orgs'
import type { Area } from '../../core/platform'
import { SpreadsheetAnswer } from '../../core/spreadsheet'
import { cityNameOf } from '../../location/cities'
import { latestExports, logExport } from '../export-log'
import { mallSumsOf } from '../mall-finance'
import { caregiverOf } from '../payout/withdrawal-rows'
import { FINANCE_READERS, isWithin, type Range, splitsOf, sumOf, sumsOf } from '../sums'
import { payOf } from './employee-pay'
import { caregiversAsked, linesSheet, paySheet } from './employee-settlements'
import { revenueOf } from './revenue'
import { type Asked, FINANCE, withTotals } from './sheets'

/** The month that a request names as `month` or `period`. */
function monthOf({ query }: Asked): Range {
  const month = query.get('month') ?? query.get('period') ?? ''
  if (!isMonth(month)) throw new Refusal(400, 'BAD_MONTH', '月份格式应为 YYYY-MM')
  return { start: `${month}-01`, end: `${month}-31` }
}

const nothingTo = (text: string) => new Refusal(404, 'NOTHING_TO_EXPORT', text)

const totalOf = <One>(all: One[], centsOf: (one: One) => number) =>
  yuan(all.reduce((sum, one) => sum + centsOf(one), 0))

const SHARES = ['结算总额', '总部', '加盟商', '护理员', '其中出行补贴']

const sharesOf = (split: ReturnType<typeof sumOf>) =>
  [
    split.total_cents,
    split.hq_cents,
    split.franchisee_cents,
    split.caregiver_cents,
    split.travel_cents,
  ].map(yuan)

/** The cities that have sold or split anything in the range. */
const activeCities = ({ db, cities }: Asked, range: Range) =>
  db(orgs)
    .list({ level: 'city' }, ({ id }) => cities.has(id))
    .map(({ id }) => ({
      name: cityNameOf(db, id),
      sums: sumsOf(db, id, range),
      mall: mallSumsOf(db, id, range),
    }))
    .filter(({ sums, mall }) => sums.split_count + sums.reversed_count + mall.count > 0)

const LINES = { service: '散选上门服务', package: '组合套餐', activity: '活动', mall: '商城商品' }

/** What goes to the accountants each month. Whoever takes a file is noted. */
export const monthlyFiles: Area = {
  name: 'monthly-files',
  routes(api) {
    api.get(`${FINANCE}/exports`, FINANCE_READERS, ({ db, cities }) => latestExports(db, cities))

    api.get(`${FINANCE}/reconciliation/export`, FINANCE_READERS, (call) => {
      const { db, cities } = call
      const month = monthOf(call)
      const paid = db(withdrawals).list(
        { city_id: cities.where },
        ({ paid_at }) => !!paid_at && isWithin(month, paid_at),
      )
      const head = ['提现单', '护理员', '城市', '收款账号', '金额', '转账单号', '打款时间']
      const rows = paid.map((one) => [
        `#${one.id}`,
        caregiverOf(db, one.caregiver_id).caregiver_name,
        cityNameOf(db, one.city_id),
        one.account_no_masked,
        yuan(one.amount_cents),
        one.channel_order_no,
        minuteOf(one.paid_at),
      ])
      const splits = activeCities(call, month).map(({ name, sums }) => [name, ...sharesOf(sums)])
      const totalAmount = totalOf(paid, ({ amount_cents }) => amount_cents)
      logExport(call, 'export_reconciliation', { count: paid.length, totalAmount })
      return new SpreadsheetAnswer(
        { name: '提现打款', rows: withTotals(head, rows) },
        { name: '订单分账', rows: withTotals(['城市', ...SHARES], splits) },
      )
    })

    api.get(`${FINANCE}/franchisee-statements`, FINANCE_READERS, (call) => {
      const { db, cities } = call
      const { where, fits } = splitsOf(cities.where, monthOf(call))
      const records = db(settlements)
        .list(where, (one) => fits(one) && one.profit_ratio.franchisee !== null)
        .sort((a, b) => (a.city_id ?? 0) - (b.city_id ?? 0))
      if (records.length === 0) throw nothingTo('该月份无可导出的结算数据')
      const head = ['城市', '清分单号', '订单号', '结算时间', ...SHARES, '备注']
      const rows = records.map((one) => [
        cityNameOf(db, one.city_id),
        one.clearing_no,
        one.order_no,
        minuteOf(one.created_at),
        ...sharesOf(one),
        one.remark,
      ])
      const totalAmount = yuan(sumOf(records).franchisee_cents)
      logExport(call, 'export_franchisee_statement', { count: rows.length, totalAmount })
      return new SpreadsheetAnswer({ name: '加盟商对账单', rows: withTotals(head, rows) })
    })

    api.get(`${FINANCE}/employee-payouts`, FINANCE_READERS, (call) => {
      const { db } = call
      const month = monthOf(call)
      const asked = caregiversAsked(call, month)
      if (asked.length === 0) throw nothingTo('该周期无可导出的薪酬明细')
      const totalAmount = totalOf(asked, (one) => payOf(db, one, month).summary.net_cents)
      logExport(call, 'export_employee_payout', { count: asked.length, totalAmount })
      return new SpreadsheetAnswer(paySheet(db, asked, month), linesSheet(db, asked, month))
    })

    api.get(`${FINANCE}/revenue-report`, FINANCE_READERS, (call) => {
      const { db, cities } = call
      const month = monthOf(call)
      const head = ['业务', '订单数', '营收总额', '总部佣金', '加盟商收益', '护理员', '其中出行费']
      const rows = revenueOf(db, cities.where, month).map((line) => [
        LINES[line.biz],
        line.orderCount,
        line.totalAmount,
        line.hqAmount,
        line.franchiseeAmount,
        line.caregiverAmount,
        line.travelFee,
      ])
      const lines = [sumsOf(db, cities.where, month), mallSumsOf(db, cities.where, month)]
      const totalAmount = totalOf(lines, ({ total_cents }) => total_cents)
      logExport(call, 'export_revenue_report', { count: rows.length, totalAmount })
      return new SpreadsheetAnswer({ name: '营收月报', rows: withTotals(head, rows) })
    })

    api.get(`${FINANCE}/city-commission-summary`, FINANCE_READERS, (call) => {
      const active = activeCities(call, monthOf(call))
      if (active.length === 0) throw nothingTo('该月份无可导出的抽佣数据')
      const head = ['城市', '结算单数', ...SHARES, '商城实付', '商城抽佣', '总部抽佣合计']
      const rows = active.map(({ name, sums, mall }) => [
        name,
        sums.split_count,
        ...sharesOf(sums),
        ...[mall.total_cents, mall.hq_cents, sums.hq_cents + mall.hq_cents].map(yuan),
      ])
      const totalAmount = totalOf(active, ({ sums, mall }) => sums.hq_cents + mall.hq_cents)
      logExport(call, 'export_city_commission', { count: rows.length, totalAmount })
      return new SpreadsheetAnswer({ name: '城市抽佣汇总', rows: withTotals(head, rows) })
    })
  },
}
