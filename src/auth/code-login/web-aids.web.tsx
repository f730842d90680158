import { lazy, Suspense } from 'react'
import type { WebAidsProps } from './web-aids'

// Most visitors need neither.
const InAppBrowserNotice = lazy(() => import('./in-app-browser-notice'))
const AlipayGuide = lazy(() => import('./alipay-guide'))

/** Browsers inside other apps, which block pages of strangers or keep their logins to themselves. */
const isInAppBrowser = /MicroMessenger|\bQQ\/|Weibo|DingTalk|AliApp/i.test(navigator.userAgent)
const isPhoneBrowser = /Android|iPhone|iPad|HarmonyOS/i.test(navigator.userAgent)

export function WebAids({ role, isAlipayUnanswered, onCloseGuide }: WebAidsProps) {
  return (
    <Suspense>
      {isInAppBrowser && <InAppBrowserNotice />}
      {isPhoneBrowser && isAlipayUnanswered && <AlipayGuide role={role} onClose={onCloseGuide} />}
    </Suspense>
  )
}
