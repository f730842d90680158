import { useState } from 'react'
import { safeToast } from '@/core/toast/toast'
import { useTicker } from '@/core/use-ticker'
import { copyToClipboard } from '@/device/clipboard'
import { Button, IconButton } from './button'

type Props = {
  text: string
  label?: string
  /** The words of the toast that follows. */
  done?: string
  /** Shows the icon alone, as beside an order's number; `label` is then spoken. */
  bare?: boolean
  /** Lets the button itself say `done` for two seconds, in place of the toast. */
  inPlace?: boolean
}

/** Puts `text` into the clipboard, and tells whether that worked. */
export function CopyButton({ text, label = '复制', done = '已复制', bare, inPlace }: Props) {
  const [isCopied, setCopied] = useState(false)
  useTicker(isCopied && 2000, () => setCopied(false))
  async function copy() {
    if (!(await copyToClipboard(text))) safeToast('error', '复制失败，请手动复制')
    else if (inPlace) setCopied(true)
    else safeToast('success', done)
  }
  const Shown = bare ? IconButton : Button
  return (
    <Shown
      icon={isCopied ? 'check' : 'copy'}
      kind="text"
      label={isCopied ? done : label}
      onPress={copy}
    />
  )
}
