import { AlipayGuide, InAppBrowserNotice } from './browser-aids'
import type { WebAidsProps } from './web-aids'

/** Browsers inside other apps, which block pages of strangers or keep their logins to themselves. */
const isInAppBrowser = /MicroMessenger|\bQQ\/|Weibo|DingTalk|AliApp/i.test(navigator.userAgent)
const isPhoneBrowser = /Android|iPhone|iPad|HarmonyOS/i.test(navigator.userAgent)

export function WebAids({ role, isAlipayUnanswered, onCloseGuide }: WebAidsProps) {
  return (
    <>
      {isInAppBrowser && <InAppBrowserNotice />}
      {isPhoneBrowser && isAlipayUnanswered && <AlipayGuide role={role} onClose={onCloseGuide} />}
    </>
  )
}
