import type { ServiceAddress } from '@/family/account/addresses/service-address'
import type { Problem } from '../checkout/submit-checks'
import type { Plan } from './package-plan'
import type { PackageForm } from './use-package-form'

interface Order {
  form: PackageForm
  plan: Plan
  addresses: readonly ServiceAddress[]
  /** Where the phone is, the platform does not work. */
  isCityClosed: boolean
  minimum: number
}

/** The first thing that stands between a package and its order. */
export function packageProblem(order: Order): Problem | undefined {
  const { form, plan, addresses, minimum } = order
  if (order.isCityClosed) {
    return { title: '无法下单', message: '当前城市暂未开通服务，暂不能下单' }
  }
  if (form.elderId === undefined) {
    return hint('请先建立老人健康档案', { text: '去建档', path: '/family/elders' })
  }
  if (form.addressId === undefined) {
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
  if (plan.isMedical && !form.agreedMedical) {
    return {
      title: '协议必签',
      message: '本套餐含医疗护理项目，请额外签署《医疗护理专项知情同意书》',
      isAgreement: true,
    }
  }
  if (!form.condition.trim()) {
    return hint('请填写老人身体状况描述（必填），将随订单同步给上门护理员')
  }
  if (plan.total < minimum) {
    return { title: '金额不足', message: `套餐总金额需满 ¥${minimum} 方可下单` }
  }
  return undefined
}

const hint = (message: string, remedy?: Problem['remedy']): Problem => ({
  title: '提示',
  message,
  remedy,
})
