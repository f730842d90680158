import { useEffect } from 'react'
import { AppState } from 'react-native'
import { useAuth } from '@/session/auth-context'
import { readHall } from '../work-requests'
import { feedAvailableOrders, isInForeground, resetAnnouncerForUser } from './announcer'
import { adoptVoiceSetting } from './voice-setting'

const POLL_MS = 20_000

/** Keeps the announcer fed on every screen, for as long as one caregiver is logged in. */
export function NewOrderVoiceListener() {
  const { token } = useAuth()
  useEffect(() => {
    resetAnnouncerForUser(token)
    void adoptVoiceSetting()

    let isListening = true
    async function poll() {
      if (!isInForeground()) return
      const hall = await readHall().catch(() => null)
      // A late answer is not for whoever has logged in since.
      if (isListening && hall?.canAccept && hall.isOnline) feedAvailableOrders(hall.available)
    }
    void poll()
    const timer = setInterval(poll, POLL_MS)
    const subscription = AppState.addEventListener('change', poll)
    return () => {
      isListening = false
      clearInterval(timer)
      subscription.remove()
      resetAnnouncerForUser(null)
    }
  }, [token])
  return null
}
