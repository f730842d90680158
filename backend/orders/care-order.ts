import { MOST_ELDERS } from '@/core/limits'
import { isCalledOff } from '@/core/status/order-status'
import { HOUSEKEEPING_BLOCK } from '@/domain/catalog/biz-blocks'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { isFirstTrial } from '@/domain/catalog/first-trial'
import { signContracts } from '../auth/order-contracts'
import {
  priceRequest,
  refuseChangedPrice,
  refuseMissingOptions,
  refuseSmallOrder,
  refuseUnpreparedCare,
  refuseWithoutPlan,
} from '../catalog/booking-rules'
import { catalogItems } from '../catalog/items'
import { contentOf, refuseChangedOffer } from '../catalog/shown-offer'
import { Refusal } from '../core/answer'
import type { Account } from '../core/auth'
import { type Fields, limitedText, textField, trimmedText } from '../core/body'
import { isMoment, localDate } from '../core/clock'
import type { Db } from '../core/store'
import { uploadedFile } from '../files/uploaded-key'
import { hospitalFor, refuseExpiredHospital, refuseOldPrescription } from '../hospital/booking'
import type { Ordering } from './order-moves'
import { serviceOrders } from './order-record'
import {
  addressSnapshot,
  addressToServe,
  conditionOf,
  elderSnapshot,
  eldersToServe,
} from './served-people'

/** What a booking asks for, at today's price where the address is. */
export function careOrder({ db, now, caller, body, request }: Ordering) {
  const ids = Array.isArray(body.elderIds) ? body.elderIds : []
  if (ids.length < 1) throw new Refusal(400, 'NO_ELDER', '请先勾选服务老人')
  if (ids.length > MOST_ELDERS) {
    throw new Refusal(400, 'TOO_MANY_ELDERS', `最多可选 ${MOST_ELDERS} 位服务老人`)
  }
  const elders = eldersToServe(db, caller, ids)
  const { address, city } = addressToServe(db, caller, body.addressId)
  if (body.agreedAgreement !== true) {
    throw new Refusal(400, 'AGREEMENT_MISSING', '请阅读并勾选《居家养老服务电子协议》')
  }

  const place = { cityId: city.id, regionId: address.region_code }
  const { items, price } = priceRequest(db, { ...body, ...place }, elders.length, now)
  refuseSecondTrial(db, caller, items)
  refuseUnpreparedCare(db, items, body, elders.length)
  refuseMissingOptions(items, body)
  refuseChangedPrice(price, body.clientTotal)
  refuseChangedOffer(request, ...items.map(contentOf))
  refuseSmallOrder(db, price, items)

  const isMedical = items.some(({ is_medical }) => is_medical)
  // An order with any care in it is a care order, whatever was ticked first.
  const main = items.find(({ biz_block }) => biz_block !== HOUSEKEEPING_BLOCK) ?? items[0]
  const order = {
    order_mode: oneOrFirst(['auto', 'pick', 'appointment'], body.orderMode),
    biz_block: main?.biz_block,
    city_id: city.id,
    ...scheduleOf(body, now),

    total_amount: price.totalAmount,
    prepaid_amount: price.prepaidAmount,
    balance_amount: price.balanceAmount,
    travel_mode: oneOrFirst(['walk', 'public_transit', 'taxi'], body.travelMode),
    items_snapshot: price.items,
    addons_snapshot: price.addons,
    hour_fees: price.hourFees,
    tools_snapshot: toolsOf(body),
    caregiver_count: price.caregiverCount,

    ...elderSnapshot(elders),
    address_snapshot: addressSnapshot(address),
    elder_condition: conditionOf(textField(body, 'elderCondition', Number.POSITIVE_INFINITY)),
    festival_note: limitedText(body.festivalNote, 1000, '备注') || undefined,
    medical_order: isMedical ? doctorsOrderOf(db, caller, body) : undefined,
    provider_org_id: hospitalFor(db, { items, chosen: body.providerOrgId, cityId: city.id }, now),
    agreements: signContracts(
      { db, now, caller, body, request },
      isMedical ? ['service', 'medical'] : ['service'],
    ),
  }
  refuseWithoutPlan(db, order)
  refuseExpiredHospital(db, order)
  refuseOldPrescription(order, localDate(now))
  return order
}

function refuseSecondTrial(db: Db, { id }: Account, items: CatalogItem[]) {
  if (!items.some(isFirstTrial)) return
  if (items.length > 1) {
    throw new Refusal(409, 'TRIAL_ALONE', '首次体验单品为广告位专属，需单独下单')
  }
  const hasTried = db(serviceOrders).find(
    { accountId: id },
    // Courses and memberships count their ids for themselves.
    (order) =>
      !order.order_type &&
      !isCalledOff(order) &&
      order.items_snapshot.some((item) => isFirstTrial(db(catalogItems).get(item.id) ?? item)),
  )
  if (hasTried)
    throw new Refusal(409, 'TRIAL_ONCE', '首次体验服务每个家庭限购 1 次，可在订单中查看')
}

function scheduleOf(body: Fields, now: number) {
  const date = trimmedText(body.scheduledDate)
  const time = trimmedText(body.scheduledTime)
  if (!isMoment(date, time)) {
    throw new Refusal(400, 'BAD_TIME', '请选择上门时间')
  }
  // Of today any hour will do: "at once" is booked with whatever hour stood there.
  if (date < localDate(now)) {
    throw new Refusal(409, 'DATE_PASSED', '预约日期已过，请重新选择上门时间')
  }
  return { scheduled_date: date, scheduled_time: time }
}

const toolsOf = ({ tools }: Fields) =>
  (Array.isArray(tools) ? tools : []).slice(0, 100).flatMap((tool: Fields | null) =>
    typeof tool?.name === 'string'
      ? {
          name: limitedText(tool.name, 100, '工具名称'),
          selfProvided: tool.selfProvided === true,
        }
      : [],
  )

function doctorsOrderOf(db: Db, { id }: Account, { medicalOrder }: Fields) {
  const { orderNo, doctorName, hospitalName, issuedAt, photo } = (medicalOrder ?? {}) as Fields
  const texts = { orderNo, doctorName, hospitalName, issuedAt }
  const given = Object.entries(texts).flatMap(([name, value]) => {
    const text = limitedText(value, 200, '医嘱信息')
    return text ? [[name, text]] : []
  })
  if (photo) given.push(['photo', uploadedFile(db, id, photo, 'image').key])
  return given.length > 0 ? (Object.fromEntries(given) as Record<string, string>) : undefined
}

const oneOrFirst = <Value extends string>(
  values: readonly [Value, ...Value[]],
  sent: unknown,
): Value => values.find((value) => value === sent) ?? values[0]
