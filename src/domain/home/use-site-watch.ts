import { useEffect, useEffectEvent, useRef } from 'react'
import { AppState } from 'react-native'
import { apiSWR } from '@/core/api/api'
import { SITE_CONFIG, type SiteConfig } from './site-config'

/**
 * Hands over the site configuration, and again each time it has changed. It is asked for while the
 * app is in front; an unchanged one costs an empty answer. What cannot be read changes nothing.
 */
export function useSiteWatch(
  onSite: (site: SiteConfig) => void,
  { cityId, period = 3000 }: { cityId?: number; period?: number } = {},
) {
  const known = useRef<string>(null)

  const read = useEffectEvent(async (isWanted: () => boolean) => {
    const query = cityId ? `?cityId=${encodeURIComponent(cityId)}` : ''
    const site = await apiSWR<SiteConfig>(SITE_CONFIG + query, known.current).catch(() => null)
    if (!site || 'error' in site || !isWanted()) return
    if (site.version !== undefined) known.current = String(site.version)
    onSite(site)
  })

  // biome-ignore lint/correctness/useExhaustiveDependencies: another city is read at once
  useEffect(() => {
    let isMounted = true
    let timer: ReturnType<typeof setInterval> | undefined
    const ask = () => void read(() => isMounted)
    const follow = (state: string) => {
      if (state !== 'active') {
        clearInterval(timer)
        timer = undefined
      } else {
        timer ??= setInterval(ask, period)
      }
    }
    ask()
    follow('active')
    const subscription = AppState.addEventListener('change', follow)
    return () => {
      isMounted = false
      clearInterval(timer)
      subscription.remove()
    }
  }, [period, cityId])
}
