import { openPageWindow } from '@/core/shell/page-window'
import type { PayPage } from './pay-page'

export function preparePayPage(): PayPage {
  const page = openPageWindow()
  return {
    async open(address, onFail) {
      const isPage = /^https?:\/\//i.test(address)
      if (!isPage || page?.closed) {
        page?.close()
        onFail()
      } else if (page) {
        // Another company's page gets no hold on this one.
        page.opener = null
        page.location.replace(address)
      } else {
        // Windows are blocked: the browser's back button leads here again.
        window.location.assign(address)
      }
    },
    close: () => page?.close(),
  }
}
