import { sidePart } from '@/core/ui/lazy-part'
import { useAuth } from '@/session/auth-context'

// The listener comes from the script of the caregiver's screens, which feed the same announcer.
const Listener = sidePart(async () => (await import('../../road-screens')).NewOrderVoiceListener)

/** Stands in the root layout; only a caregiver's login loads what is behind it. */
export function NewOrderVoiceBridge() {
  const { token, role, isLoading } = useAuth()
  return !isLoading && token && role === 'caregiver' ? <Listener /> : null
}
