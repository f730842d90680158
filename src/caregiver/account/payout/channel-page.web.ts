import { openPageWindow } from '@/core/shell/page-window'
import type { ChannelPage } from './channel-page'

export function prepareChannelPage(): ChannelPage {
  const page = openPageWindow()
  return {
    async open(address) {
      if (page?.closed) throw new Error('授权窗口已关闭，请重试')
      // Windows are blocked: the browser's back button leads here again.
      if (!page) return window.location.assign(address)
      // Another company's page gets no hold on this one.
      page.opener = null
      page.location.replace(address)
    },
    close: () => page?.close(),
  }
}
