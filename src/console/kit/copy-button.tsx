import { useState } from 'react'
import { safeToast } from '@/core/toast/toast'
import { useTicker } from '@/core/use-ticker'
import { copyToClipboard } from '@/device/clipboard'
import { Button } from './button'

/** Puts `text` into the clipboard, and says so itself for two seconds. */
export function CopyButton({ text }: { text: string }) {
  const [isCopied, setCopied] = useState(false)
  useTicker(isCopied && 2000, () => setCopied(false))
  async function copy() {
    if (await copyToClipboard(text)) setCopied(true)
    else safeToast('error', '复制失败，请手动复制')
  }
  return (
    <Button
      icon={isCopied ? 'check' : 'copy'}
      kind="text"
      label={isCopied ? '已复制' : '复制'}
      onPress={copy}
    />
  )
}
