import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { useAuth } from '@/session/auth-context'
import { heardHall } from '../work-requests'
import { resetAnnouncerForUser } from './announcer'
import { useAnnounce } from './use-announce'
import { adoptVoiceSetting } from './voice-setting'

const POLL_MS = 20_000

/** Keeps the announcer fed on every screen, for as long as one caregiver is logged in. */
export function NewOrderVoiceListener() {
  const { token } = useAuth()
  useEffect(() => {
    resetAnnouncerForUser(token)
    void adoptVoiceSetting()
    return () => resetAnnouncerForUser(null)
  }, [token])
  useAnnounce(useQuery({ ...heardHall(), refetchInterval: POLL_MS }).data)
  return null
}
