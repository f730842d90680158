import { useGlobalSearchParams, usePathname, useRootNavigationState } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'
import { IS_CAREGIVER } from '@/core/flavor'
import { useSafeRouter } from '@/core/router/safe-router'
import { flavorTarget } from './flavor-routes'

/** Sends the other app's paths to this app's own home or login. */
export function FlavorGuard() {
  const path = usePathname()
  const router = useSafeRouter()
  const { expired } = useGlobalSearchParams()
  const ready = Boolean(useRootNavigationState()?.key)

  const follow = useEffectEvent((from: string) => {
    const target = flavorTarget(from, IS_CAREGIVER)
    if (!target) return
    // The reason for the login travels along, or the user would not learn why she is asked again.
    router.replace(target, target.endsWith('-login') && expired ? { expired } : {})
  })

  useEffect(() => {
    if (ready) follow(path)
  }, [path, ready])

  return null
}
