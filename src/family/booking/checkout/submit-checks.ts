import type { ServiceAddress } from '@/family/account/addresses/service-address'
import type { CatalogItem } from '@/family/catalog/catalog-item'
import type { BookingForm } from './booking-form'
import { type CareNeeds, isMedicalOrderMissing } from './care-needs'
import { labelsOf, missingSpecs } from './spec-rules'

interface Booking {
  form: BookingForm
  selected: readonly CatalogItem[]
  needs: CareNeeds
  /** Where the phone is, the platform does not work. */
  isCityClosed: boolean
  isMedicalOn: boolean
  hasElderRecords: boolean
  addresses: readonly ServiceAddress[]
  isUnderMinimum: boolean
  minimum: number
}

export interface Problem {
  title: string
  message: string
  /** Where it can be mended, and what the button there says. */
  remedy?: { text: string; path: '/family/elders' | '/family/addresses' }
  /** The item whose specifications are missing. */
  itemId?: number
  /** An agreement is not accepted yet: they end the page. */
  isAgreement?: true
}

/** The first thing that stands between a booking and its order. */
export function firstProblem(booking: Booking): Problem | undefined {
  const { form, selected, needs, addresses, minimum } = booking

  if (booking.isCityClosed) {
    return { title: '无法下单', message: '当前城市暂未开通服务，暂不能下单' }
  }
  if (form.itemIds.length === 0) return hint('请先选择服务项目')
  if (needs.isMedical && !booking.isMedicalOn) {
    return { title: '该服务尚未开通', message: '专业医疗护理服务暂未开通，暂时无法下单' }
  }

  if (form.elderIds.length === 0) {
    return booking.hasElderRecords
      ? hint('请先勾选服务老人')
      : hint('请先建立老人健康档案', { text: '去建档', path: '/family/elders' })
  }
  if (form.addressId === null) {
    return hint('请先添加服务地址（需绑定片区）', { text: '去添加', path: '/family/addresses' })
  }
  const address = addresses.find(({ id }) => id === form.addressId)
  if (address && !address.area_id) {
    return {
      title: '暂不支持上门',
      message: '当前地址未绑定服务片区，请更换地址或编辑为已开通城市',
      remedy: { text: '去编辑', path: '/family/addresses' },
    }
  }

  if (!form.agreedAgreement) {
    return {
      title: '协议必签',
      message: '请阅读并勾选《居家养老服务电子协议》',
      isAgreement: true,
    }
  }
  if (needs.isMedical && !form.agreedMedical) {
    return {
      title: '协议必签',
      message: '所选含医疗类项目，请额外签署《医疗护理专项知情同意书》',
      isAgreement: true,
    }
  }
  if (!form.elderCondition.trim()) {
    return hint('请填写老人身体状况描述（必填），将随订单同步给上门护理员')
  }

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

const hint = (message: string, remedy?: Problem['remedy']): Problem => ({
  title: '提示',
  message,
  remedy,
})

const missingOf = (item: CatalogItem, { specSelections }: BookingForm) =>
  missingSpecs(item, specSelections[item.id])
