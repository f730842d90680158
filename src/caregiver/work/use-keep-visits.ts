import type { UseQueryResult } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { safeArray } from '@/core/format/safe'
import { useAuth } from '@/session/auth-context'
import type { CaregiverHall } from './caregiver-order'
import { forgetOthersVisits, keepVisits } from './kept-visits'

const MINUTE = 60_000

/** Keeps this phone's copies of the accepted visits as new as the hall's answers, to the minute. */
export function useKeepVisits({ data: hall, dataUpdatedAt }: UseQueryResult<CaregiverHall>) {
  const { profile } = useAuth()
  const caregiverId = profile && String(profile.id)
  useEffect(() => {
    if (caregiverId) void forgetOthersVisits(caregiverId)
  }, [caregiverId])
  const keep = useEffectEvent(() => {
    if (!hall || hall.guest || !caregiverId) return
    void keepVisits(caregiverId, safeArray(hall.active), dataUpdatedAt)
  })
  const minute = Math.floor(dataUpdatedAt / MINUTE)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each is a reason to write them anew
  useEffect(() => keep(), [hall, minute])
}
