import { joinAddress } from '@/core/format/address'
import {
  centsToYuan,
  fmtDateTime,
  fmtDurationMin,
  fmtYuan,
  versionLabel,
  yuanToCents,
} from '@/core/format/format'
import { safeArray, safeNumber, safeObject } from '@/core/format/safe'
import { travelModeLabel } from '@/core/status/travel-mode'
import type { ElderRecord } from '@/domain/elders/elder-record'
import { caregiversNeeded } from '@/domain/orders/caregivers-needed'
import { itemText } from '@/domain/orders/item-text'
import { contactOf } from '@/domain/orders/service-order'
import { amountText, bookedTime } from '../order-list/order-row'
import type { DispatchOverride, OrderDetail } from '../order-types'

export function basicFacts(order: OrderDetail) {
  const elders = safeArray(order.elders_snapshot).length
  const several = elders > 1 ? `（共${elders}位，档案见下方快照）` : ''
  const phone = order.caregiver_phone ? `（${order.caregiver_phone}）` : ''
  const span = `${fmtDateTime(order.start_time)} ~ ${fmtDateTime(order.end_time)}`
  const needed = caregiversNeeded(order)
  const medical = versionLabel(order.medical_agreement_version)
  const agreement = versionLabel(order.agreement_version) || '-'
  return [
    { label: '订单号', value: order.order_no },
    {
      label: '家属',
      value: `${order.user_phone || '-'} ｜ 老人：${order.elder_name || '-'}${several}`,
    },
    order.participant_count
      ? { label: '参与人数', value: `${order.participant_count}人（含老人本人）` }
      : {
          label: '服务老人数量',
          value: elders ? `${elders}位（按下单时刻快照）` : `${order.elder_name ? 1 : 0}位`,
        },
    order.hospital_name
      ? { label: '医院', value: order.hospital_name }
      : {
          label: '护理员',
          value: `${order.caregiver_name || '未指派'}${phone}${needed && ` ｜ ${needed}`}`,
        },
    {
      label: '地址',
      value:
        [joinAddress(order.address_snapshot), contactOf(order.address_snapshot)]
          .filter(Boolean)
          .join(' ｜ ') ||
        order.session_location ||
        '-',
      wide: true,
    },
    {
      label: '预约',
      value: `${bookedTime(order)} ｜ 金额 ${amountText(order)}`,
      wide: true,
    },
    {
      label: '服务器计时',
      value: `${span}（${fmtDurationMin(order.duration_min) || '-'}）`,
      wide: true,
    },
    { label: '协议版本', value: agreement + (medical && ` ｜ 医疗同意书 ${medical}`), wide: true },
    { label: '分账快照', value: splitLine(order), wide: true },
  ]
}

export function splitLine(order: Partial<OrderDetail>) {
  if (order.tech_fee != null) {
    const rate = safeNumber(order.tech_rate_snapshot)
    return `技术服务费${fmtYuan(order.tech_fee)}（费率${rate}%）/ 履约服务费${fmtYuan(order.fulfill_fee)} / 护理员到手${fmtYuan(order.caregiver_payout)} / 加盟商${fmtYuan(order.city_income)}`
  }
  const shares = order.settlement_ratio_snapshot
  if (!shares) return '-'
  const percent = (share: number) => `${Math.round(safeNumber(share) * 100)}%`
  return `历史比例单：总部${percent(shares.hq)} / 城市${percent(shares.franchisee)} / 护理员${percent(shares.caregiver)}`
}

export type PriceLine = [name: string, amount: string]

export const itemLines = (order: Partial<OrderDetail>): PriceLine[] => [
  ...safeArray(order.items_snapshot).map((item): PriceLine => {
    const undone = item.completed === false ? `（未完成：${item.incompleteReason || '-'}）` : ''
    return [itemText(item) + (item.completed ? '（已完成）' : undone), fmtYuan(item.finalPrice)]
  }),
  // 0.07 × 100 is not quite 7.
  ...safeArray(order.addons_snapshot).map(
    ({ name, rate, amount }): PriceLine => [
      name,
      rate ? `+${Number((rate * 100).toFixed(4))}%` : `+${fmtYuan(amount)}`,
    ],
  ),
]

/** The lines under the items. The coupon is only named: the total has it taken off already. */
export function amountLines(order: Partial<OrderDetail>) {
  const travel = yuanToCents(order.travel_fee)
  const discount = yuanToCents(order.discount_amount)
  const service = Math.max(0, yuanToCents(order.total_amount) - travel)
  const yuan = (cents: number) => fmtYuan(centsToYuan(cents))
  const lines: PriceLine[] = [['服务费（优惠后）', yuan(service)]]
  if (travel > 0)
    lines.push([`出行费（${travelModeLabel(order.travel_mode)}）`, `+${yuan(travel)}`])
  if (discount > 0) lines.push(['优惠券抵扣', `-${yuan(discount)}`])
  return lines
}

const NOTHING = '—'

/** Any value of an elder's snapshot as text. */
export function fmtElderVal(value: unknown): string {
  if (typeof value === 'string') return value.trim() || NOTHING
  if (typeof value === 'number') return String(value)
  if (Array.isArray(value)) return value.map(fmtElderVal).join('、') || NOTHING
  const entries = Object.entries(safeObject(value)).filter(([, one]) => (one ?? '') !== '')
  return entries.map(([key, one]) => `${key}: ${fmtElderVal(one)}`).join(' / ') || NOTHING
}

export const elderFacts = (elder: Partial<ElderRecord>) =>
  Object.entries({
    姓名: elder.name,
    年龄: elder.age == null ? null : `${elder.age}岁`,
    性别: elder.gender,
    '身体状况（病史）': elder.medical_history,
    过敏史: elder.allergy_history,
    护理忌讳: elder.care_taboos,
    护理等级: elder.care_level,
    移动能力: elder.mobility,
    饮食: elder.diet_notes,
    如厕照护: elder.toilet_care,
    特殊照护要求: elder.special_care,
    身高体重: elder.height_weight,
    紧急联系人: elder.emergency_contact,
    无障碍设施: elder.barrier_free,
  }).map(([label, value]) => ({ label, value: fmtElderVal(value) }))

const CANCELLERS = new Map([
  ['caregiver', '护理员（取消接单，订单已回派单池重新派发）'],
  ['admin', '后台调度'],
  ['family', '家属'],
])

export const cancelLines = ({ cancel_by = '', cancel_reason, cancelled_at }: OrderDetail) => [
  `取消操作方：${CANCELLERS.get(cancel_by) ?? cancel_by}`,
  `取消原因：${cancel_reason || '未填写'}`,
  `取消时间：${fmtDateTime(cancelled_at)}`,
]

const place = (lat: unknown, lng: unknown) =>
  `（${safeNumber(lat).toFixed(4)}, ${safeNumber(lng).toFixed(4)}）`

export function trackLines(order: Partial<OrderDetail>) {
  const points = safeArray(order.tracks)
  const first = points[0]
  const last = points.at(-1)
  const track =
    first && last
      ? [
          `首点 ${fmtDateTime(first.created_at)}${place(first.lat, first.lng)}`,
          `末点 ${fmtDateTime(last.created_at)}${place(last.lat, last.lng)}`,
          `到达打卡：${order.arrived_at ? fmtDateTime(order.arrived_at) : '未打卡'}`,
        ]
      : ['暂无轨迹数据']
  return [...track, `离岗打卡：${departureOf(order)}`]
}

function departureOf(order: Partial<OrderDetail>) {
  const { departed_at, departure_lat: lat, departure_lng: lng } = order
  if (!departed_at) return '未记录'
  const byHand = order.departure_source === 'manual' ? '（人工确认：定位失败，无 GPS 坐标）' : ''
  return fmtDateTime(departed_at) + (lat != null && lng != null ? place(lat, lng) : byHand)
}

export function checkNames(checks: DispatchOverride['override_checks']) {
  try {
    return safeArray(typeof checks === 'string' ? JSON.parse(checks) : checks).join('、') || '无'
  } catch {
    return '无'
  }
}

/** The second line of a log's entry. */
export const stamped = (text: string | undefined, time: string) =>
  [text, fmtDateTime(time)].filter(Boolean).join(' ｜ ')
