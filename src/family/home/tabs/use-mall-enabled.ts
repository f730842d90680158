import { hasMall } from '@/domain/home/has-mall'
import type { SiteConfig } from '@/domain/home/site-config'
import { useSiteWatch } from '@/domain/home/use-site-watch'

/** Whether the mall is open. It stays open until an answer says otherwise. */
export function useMallEnabled(period = 3000): boolean {
  return !useSiteWatch(isClosed, { period })
}

/**
 * Whether the mall is closed. It is undefined for an open one, as before the first answer: that one
 * draws nothing again.
 */
const isClosed = (site: SiteConfig) => !hasMall(site) || undefined
