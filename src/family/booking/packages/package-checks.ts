import type { ServiceAddress } from '@/domain/elders/service-address'
import {
  addressProblem,
  CLOSED_CITY,
  NO_CONDITION,
  noElder,
  type Problem,
  SERVICE_UNSIGNED,
  unsigned,
} from '../problem'
import type { Plan } from './package-plan'
import type { PackageForm } from './use-package-form'

interface Order {
  form: PackageForm
  plan: Plan
  addresses: readonly ServiceAddress[]
  hasElderRecords: boolean
  /** Whether the platform works neither at the address nor where the phone is. */
  isCityClosed: boolean
  minimum: number
}

/** Finds the first thing that stands between a package and its order. */
export function packageProblem(order: Order): Problem | undefined {
  const { form, plan, addresses, minimum } = order
  if (order.isCityClosed) return CLOSED_CITY
  if (form.elderId === undefined) return noElder(order.hasElderRecords)
  const unserved = addressProblem(form.addressId, addresses)
  if (unserved) return unserved
  if (!form.agreedAgreement) return SERVICE_UNSIGNED
  if (plan.isMedical && !form.agreedMedical) {
    return unsigned('本套餐含医疗护理项目，请额外签署《医疗护理专项知情同意书》')
  }
  if (!form.condition.trim()) return NO_CONDITION
  if (plan.total < minimum) {
    return { title: '金额不足', message: `套餐总金额需满 ¥${minimum} 方可下单` }
  }
  return undefined
}
