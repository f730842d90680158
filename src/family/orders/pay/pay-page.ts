import { openExternal } from '@/core/shell/open-external'

/** The channel's web page, which a payment that is still to be created will name. */
export interface PayPage {
  open(address: string, onFail: () => void): Promise<void>
  /** Called when there will be no page. */
  close(): void
}

/** Prepares for the page. Call it within the tap that pays, before anything is waited for. */
export const preparePayPage = (): PayPage => ({
  open: (address, onFail) => openExternal(address, { onFail }),
  close() {},
})
