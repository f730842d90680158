import { keepPreviousData } from '@tanstack/react-query'
import { Alert } from '@/core/dialogs/dialog-bus'
import { fmtMoney } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { useSending } from '@/core/use-sending'
import { useCurrentCity } from '@/device/city/current-city'
import { useCityId } from '@/device/city/service-city'
import { familyAddresses } from '@/family/account/addresses/address-requests'
import { familyElders } from '@/family/account/elders/elder-requests'
import { useAuth } from '@/session/auth-context'
import { useAuthGate } from '@/session/use-auth-gate'
import { minimumOf } from '../checkout/amounts'
import { bookingAgreements } from '../checkout/booking-agreements'
import { tradeRules } from '../checkout/booking-requests'
import { useBookingPlace } from '../checkout/use-booking-place'
import { explainFailure, explainProblem } from '../place-order'
import { packageProblem } from './package-checks'
import { type Plan, planOf } from './package-plan'
import { cityPackages, placePackageOrder } from './package-requests'
import { usePackageForm } from './use-package-form'

/** A package, what the family has chosen for it, and the way to its order. */
export function usePackageOrder(packageId: number, showAgreements: () => void) {
  const router = useSafeRouter()
  const { guardTrade } = useAuthGate('family')
  const { realCityUnauthorized } = useCurrentCity()
  const isLoggedIn = useAuth().token !== null
  const elders = useScreenQuery({ ...familyElders, enabled: isLoggedIn })
  const addresses = useScreenQuery({ ...familyAddresses, enabled: isLoggedIn })
  const { data: agreements } = useScreenQuery(bookingAgreements)
  const { data: rules } = useScreenQuery(tradeRules)
  const { form, change } = usePackageForm(elders.data ?? [], addresses.data ?? [])
  const { isSending, send } = useSending()

  const packages = useScreenQuery({
    ...cityPackages(useCityId()),
    placeholderData: keepPreviousData,
  })
  // The price of the city that the caregiver comes to holds, where that is another one.
  const address = addresses.data?.find(({ id }) => id === form.addressId)
  const local = useScreenQuery(cityPackages(useBookingPlace(address).cityId))
  const isWanted = ({ id }: { id: number }) => id === packageId
  const pack = local.data?.list.find(isWanted) ?? packages.data?.list.find(isWanted)
  const plan = pack && planOf(pack, form.mode)

  async function handleSubmit() {
    if (!plan || !(await guardTrade('购买套餐'))) return
    const problem = packageProblem({
      form,
      plan,
      addresses: addresses.data ?? [],
      isCityClosed: realCityUnauthorized,
      minimum: minimumOf(rules),
    })
    if (problem) {
      return explainProblem(problem, router, problem.isAgreement && showAgreements)
    }
    await send(() => placeIt(plan))
  }

  async function placeIt(plan: Plan) {
    try {
      const order = await placePackageOrder({
        packageId,
        elderId: form.elderId!,
        addressId: form.addressId!,
        firstDate: form.firstDate,
        firstTime: form.firstTime,
        elderCondition: form.condition.trim(),
        agreedAgreement: form.agreedAgreement,
        agreedMedical: plan.isMedical && form.agreedMedical,
        mode: plan.isMonthly ? 'monthly' : 'single',
        clientTotal: plan.total,
      })
      const total = fmtMoney(order.total_amount)
      Alert.alert(
        '下单成功',
        plan.isMonthly
          ? `包月金额 ¥${total}（共${plan.visits}次）\n按每次服务完成逐次结算`
          : `套餐金额 ¥${total}\n单次服务，支付成功后系统将智能匹配护理员`,
        [
          {
            text: '去支付',
            onPress: () => router.replace('/family/order-detail', { id: order.id }),
          },
        ],
      )
    } catch (error) {
      explainFailure(error)
    }
  }

  return {
    pack,
    plan,
    /** The city does not sell it. */
    isMissing: packages.isSuccess && !packages.isPlaceholderData && !pack,
    /** Nothing is known of it, for want of an answer. */
    hasFailed: packages.isError && !pack,
    packages,
    form,
    change,
    elders: elders.data ?? [],
    addresses: addresses.data ?? [],
    /** The family's records are still on their way. */
    isReadingRecords: isLoggedIn && (elders.isPending || addresses.isPending),
    agreements,
    isSubmitting: isSending,
    handleSubmit,
  }
}

export type PackageOrder = ReturnType<typeof usePackageOrder>
