import { openLink } from '@/core/shell/open-link'

/** The page on which an account is bound. Its address has to be asked for first. */
export interface ChannelPage {
  open(address: string): Promise<void>
  /** Called when there will be no page. */
  close(): void
}

/** Prepares for the page. Call it within the press, before anything is waited for. */
export const prepareChannelPage = (): ChannelPage => ({ open: openLink, close() {} })
