import { sidePart } from '@/core/ui/lazy-part'
import { useAuth } from '@/session/auth-context'

const Calls = sidePart(async () => (await import('./incoming-calls')).IncomingCalls)

/** Stands in the root layout; only a caregiver's login loads what is behind it. */
export function IncomingCallWatcher() {
  const { token, role } = useAuth()
  return token && role === 'caregiver' ? <Calls key={token} /> : null
}
