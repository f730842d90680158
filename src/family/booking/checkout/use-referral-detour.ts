import { useEffect, useEffectEvent } from 'react'
import { useSafeRouter } from '@/core/router/safe-router'
import { isReferral } from './picker-rules'
import type { Booking } from './use-booking'

/**
 * The home, a search and a link lead here with any service. One that an agency only refers to
 * cannot be paid for: its own page takes the inquiry.
 */
export function useReferralDetour({ route, picker }: Booking) {
  const router = useSafeRouter()
  const [only] = picker.selected
  const isAsked = only && route.itemIds.join() === String(only.id)
  const itemId = isAsked && isReferral(only) ? only.id : undefined
  const leave = useEffectEvent(() => router.replace('/family/hk-item', { itemId }))
  useEffect(() => {
    if (itemId !== undefined) leave()
  }, [itemId])
}
