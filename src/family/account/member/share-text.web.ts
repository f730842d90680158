import { safeToast } from '@/core/toast/toast'

/**
 * Shares a text. Many browsers, WeChat's among them, have no share sheet: there the text is copied.
 */
export async function shareText(text: string) {
  if (navigator.share) return navigator.share({ text })
  await navigator.clipboard.writeText(text)
  safeToast('success', '邀请文字已复制，可粘贴发送给亲友')
}
