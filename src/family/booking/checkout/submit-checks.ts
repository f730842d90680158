import type { CatalogItem } from '@/domain/catalog/catalog-item'
import type { ServiceAddress } from '@/domain/elders/service-address'
import {
  addressProblem,
  CLOSED_CITY,
  hint,
  NO_CONDITION,
  noElder,
  type Problem,
  SERVICE_UNSIGNED,
  unsigned,
} from '../problem'
import type { BookingForm } from './booking-form'
import { type CareNeeds, isMedicalOrderMissing } from './care-needs'
import { labelsOf, missingSpecs } from './spec-rules'

interface Booking {
  form: BookingForm
  selected: readonly CatalogItem[]
  needs: CareNeeds
  /** Whether the platform works neither at the address nor where the phone is. */
  isCityClosed: boolean
  isMedicalOn: boolean
  hasElderRecords: boolean
  addresses: readonly ServiceAddress[]
  isUnderMinimum: boolean
  minimum: number
}

/** Finds the first thing that stands between a booking and its order. */
export function firstProblem(booking: Booking): Problem | undefined {
  const { form, selected, needs, addresses, minimum } = booking

  if (booking.isCityClosed) return CLOSED_CITY
  if (form.itemIds.length === 0) return hint('请先选择服务项目')
  if (needs.isMedical && !booking.isMedicalOn) {
    return { title: '该服务尚未开通', message: '专业医疗护理服务暂未开通，暂时无法下单' }
  }

  if (form.elderIds.length === 0) {
    return noElder(booking.hasElderRecords)
  }
  const unserved = addressProblem(form.addressId, addresses)
  if (unserved) return unserved

  if (!form.agreedAgreement) return SERVICE_UNSIGNED
  if (needs.isMedical && !form.agreedMedical) {
    return unsigned('所选含医疗类项目，请额外签署《医疗护理专项知情同意书》')
  }
  if (!form.elderCondition.trim()) return NO_CONDITION

  const unfinished = selected.find((item) => missingOf(item, form).length > 0)
  if (unfinished) {
    const labels = labelsOf(missingOf(unfinished, form))
    return {
      title: '请选择规格',
      message: `「${unfinished.name}」还需选择：${labels}`,
      itemId: unfinished.id,
    }
  }
  if (isMedicalOrderMissing(needs, form.medicalOrder)) {
    return {
      title: '缺少医嘱',
      message: '所选项目属侵入性操作，需先经医生评估并开具医嘱，请补充医嘱信息后下单',
    }
  }
  if (booking.isUnderMinimum) {
    return {
      title: '金额不足',
      message: `订单总金额需满 ${minimum} 元方可下单，请增加服务项目`,
    }
  }
  return undefined
}

const missingOf = (item: CatalogItem, { specSelections }: BookingForm) =>
  missingSpecs(item, specSelections[item.id])
