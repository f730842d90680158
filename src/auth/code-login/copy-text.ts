import { safeToast } from '@/core/toast/toast'
import { copyToClipboard } from '@/device/clipboard'

export async function copyText(text: string, done: string) {
  const isCopied = await copyToClipboard(text)
  if (isCopied) safeToast('success', done)
  else safeToast('error', '复制失败，请长按网址手动复制')
}
