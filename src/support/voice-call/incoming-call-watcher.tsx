import type { ComponentType } from 'react'
import { lazyPart } from '@/core/ui/lazy-part'
import { useAuth } from '@/session/auth-context'

// If the script does not load, the calls alone must not take the whole app down.
const Calls = lazyPart(
  (): Promise<ComponentType> =>
    import('./incoming-calls').then(
      (all) => all.IncomingCalls,
      () => () => null,
    ),
)

/** Stands in the root layout; only a caregiver's login loads what is behind it. */
export function IncomingCallWatcher() {
  const { token, role } = useAuth()
  return token && role === 'caregiver' ? <Calls key={token} /> : null
}
