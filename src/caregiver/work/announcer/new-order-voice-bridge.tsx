import type { ComponentType } from 'react'
import { lazyPart } from '@/core/ui/lazy-part'
import { useAuth } from '@/session/auth-context'

// From the script of the caregiver's screens, which feed the same announcer. If that does not load,
// the screens say so: the voice alone must not take the whole app down.
const Listener = lazyPart(
  (): Promise<ComponentType> =>
    import('../../road-screens').then(
      (all) => all.NewOrderVoiceListener,
      () => () => null,
    ),
)

/** Stands in the root layout; only a caregiver's login loads what is behind it. */
export function NewOrderVoiceBridge() {
  const { token, role, isLoading } = useAuth()
  return !isLoading && token && role === 'caregiver' ? <Listener /> : null
}
