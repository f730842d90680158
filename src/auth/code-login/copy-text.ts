import { setStringAsync } from 'expo-clipboard'
import { safeToast } from '@/core/toast/toast'

export async function copyText(text: string, done: string) {
  const isCopied = await setStringAsync(text).catch(() => false)
  if (isCopied) safeToast('success', done)
  else safeToast('error', '复制失败，请长按网址手动复制')
}
