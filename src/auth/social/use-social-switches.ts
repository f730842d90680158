import { useEffect, useState } from 'react'
import { apiSWR } from '@/core/api/api'
import { INITIAL_SWITCHES, readSwitches } from './channels'

const PAUSE = 2000

interface SiteConfig {
  version?: number | string
  socialLogin?: object
}

/** Which social logins the platform offers, as it is now: a channel may close at any time. */
export function useSocialSwitches() {
  const [switches, setSwitches] = useState(INITIAL_SWITCHES)

  useEffect(() => {
    let isOpen = true
    let timer: ReturnType<typeof setTimeout>
    let version: string | undefined

    async function look() {
      const site = await apiSWR<SiteConfig>('/api/v1/catalog/site-config', version).catch(
        () => null,
      )
      if (!isOpen) return
      timer = setTimeout(look, PAUSE)
      if (!site || String(site.version ?? '') === version) return
      version = String(site.version ?? '')
      if (site.socialLogin && typeof site.socialLogin === 'object') {
        setSwitches(readSwitches(site.socialLogin))
      }
    }

    look()
    return () => {
      isOpen = false
      clearTimeout(timer)
    }
  }, [])

  return switches
}
