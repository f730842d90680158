import type { AppRole } from '@/core/logins/saved-logins'

export type WebAidsProps = {
  role: AppRole
  /** Alipay's page was closed without an answer. */
  isAlipayUnanswered: boolean
  onCloseGuide: () => void
}

/** What only a browser needs help with. */
export const WebAids = (_: WebAidsProps) => null
