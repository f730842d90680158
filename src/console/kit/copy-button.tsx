import { safeToast } from '@/core/toast/toast'
import { copyToClipboard } from '@/device/clipboard'
import { Button, IconButton } from './button'

type Props = {
  text: string
  label?: string
  /** The toast afterwards. */
  done?: string
  /** Only the icon, as beside an order's number; `label` is then spoken. */
  bare?: boolean
}

/** Puts `text` into the clipboard, and tells whether that worked. @public */
export function CopyButton({ text, label = '复制', done = '已复制', bare }: Props) {
  async function copy() {
    if (await copyToClipboard(text)) safeToast('success', done)
    else safeToast('error', '复制失败，请手动复制')
  }
  const Shown = bare ? IconButton : Button
  return <Shown icon="copy" kind="text" label={label} onPress={copy} />
}
