import { keepPreviousData } from '@tanstack/react-query'
import { useState } from 'react'
import { ApiError } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { reloadShown } from '@/core/query/query-client'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { useSending } from '@/core/use-sending'
import { useRegion } from '@/device/city/service-city'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { familyElders } from '@/family/account/elders/elder-requests'
import { catalogItems } from '@/family/catalog/catalog-requests'
import { useAuth } from '@/session/auth-context'
import { useAuthGate } from '@/session/use-auth-gate'
import { bookingAgreements } from '../checkout/booking-agreements'
import { type ActivitySession, activitySessions, placeActivityOrder } from './activity-requests'
import { feeOf, mostParticipants } from './activity-rules'

const START = {
  sessionId: undefined as number | undefined,
  /** Until the family chooses, the first that there is. */
  elderId: undefined as number | undefined,
  participants: 1,
  agreed: false,
  agreedTravel: false,
}

type Activity = Partial<CatalogItem> & Pick<CatalogItem, 'id' | 'name'>

/** An activity with its sessions, and the family's sign-up for one of them. */
export function useSignUp(itemId: number) {
  const router = useSafeRouter()
  const { guardTrade } = useAuthGate('family')
  const isLoggedIn = useAuth().token !== null
  const place = useRegion()
  const sessions = useScreenQuery({
    ...activitySessions(itemId, place.cityId),
    placeholderData: keepPreviousData,
  })
  const catalog = useScreenQuery({
    ...catalogItems(place),
    placeholderData: keepPreviousData,
  })
  const { data: agreements } = useScreenQuery(bookingAgreements)
  const elders = useScreenQuery({ ...familyElders, enabled: isLoggedIn })

  const [chosen, setForm] = useState(START)
  const { isSending, send } = useSending()
  const change = (changes: Partial<typeof START>) => setForm((last) => ({ ...last, ...changes }))
  const form = { ...chosen, elderId: chosen.elderId ?? elders.data?.[0]?.id }

  const item: Activity | undefined =
    catalog.data?.list.find(({ id }) => Number(id) === itemId) ?? sessions.data?.item
  const session = sessions.data?.sessions.find(({ id }) => id === form.sessionId)
  const needsTravelAgreement = item?.require_travel_agreement === true

  function pick(next: ActivitySession) {
    const participants = Math.min(form.participants, Number(next.remaining_slots))
    change({ sessionId: next.id, participants })
  }

  async function signUp() {
    if (!session || !(await guardTrade('报名活动'))) return
    const { elderId } = form
    if (elderId === undefined) {
      const text = '报名须选择参与的老人档案，可先在「我的-老人档案」中添加'
      return Alert.alert('请选择老人', text)
    }
    if (!form.agreed) return Alert.alert('请签署协议', '请先勾选并签署《活动报名电子协议》')
    if (needsTravelAgreement && !form.agreedTravel) {
      return Alert.alert('请签署出行协议', '近郊出游活动须勾选《出行须知与安全协议》')
    }
    await send(() => placeIt(elderId, session.id))
  }

  async function placeIt(elderId: number, sessionId: number) {
    try {
      const order = await placeActivityOrder({
        elderId,
        itemId,
        sessionId,
        participantCount: form.participants,
        agreedAgreement: true,
        ...(needsTravelAgreement && { agreedTravel: true }),
      })
      router.replace('/family/order-detail', { id: order.id })
    } catch (error) {
      const isRefusal = error instanceof ApiError
      Alert.alert('报名失败', isRefusal ? error.message : '网络异常，请稍后重试')
      void reloadShown()
    }
  }

  return {
    sessions,
    catalog,
    item,
    session,
    needsTravelAgreement,
    travelText: agreements?.travelAgreementText,
    elders: elders.data ?? [],
    isLoggedIn,
    form,
    change,
    pick,
    most: session ? mostParticipants(session) : 1,
    fee: feeOf(Number(item?.price) || 0, form.participants),
    isSubmitting: isSending,
    signUp,
  }
}

export type SignUp = ReturnType<typeof useSignUp>
