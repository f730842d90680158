import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import type { AdminProfile } from '@/console/shell'
import { useAuth } from '@/session/auth-context'
import { polledProfile } from './frame-requests'

const rightsOf = (profile: AdminProfile | null) => JSON.stringify(profile?.permissionCodes ?? {})

/** A right that is granted or withdrawn counts without a new login. Nothing else is taken over. */
export function useRightsPoll(enabled: boolean) {
  const { profile, setProfile } = useAuth()
  const answered = useQuery({ ...polledProfile(profile?.id), enabled }).data?.profile
  const take = useEffectEvent((current: AdminProfile) => {
    if (rightsOf(current) !== rightsOf(profile)) setProfile(current)
  })
  useEffect(() => {
    if (answered) take(answered)
  }, [answered])
}
