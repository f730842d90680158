import { Alert } from '@/core/dialogs/dialog-bus'
import { openLink } from './open-link'

type Options = {
  /** Called in place of any message when the link is refused or cannot be opened. */
  onFail?: () => void
}

/** Opens a web page or the dialler. Links come from server content: no other scheme is opened. */
export async function openExternal(url: string, { onFail }: Options = {}): Promise<void> {
  if (!/^(https?:\/\/|tel:)/i.test(url)) {
    console.warn('[openExternal] 拒绝非 http(s)/tel 协议的外部跳转:', url)
    onFail?.()
    return
  }
  try {
    await openLink(url)
  } catch {
    if (onFail) onFail()
    else Alert.alert('提示', '未找到可打开的应用')
  }
}

/** Hands a number to the dialler, however it is written. */
export function dialPhone(phone = '') {
  const number = phone.replace(/[^\d+]/g, '')
  if (number) void openExternal(`tel:${number}`)
}
