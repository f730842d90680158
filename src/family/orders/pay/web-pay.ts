import { preparePayPage } from './pay-page'

/** Opens a channel's web page; browsers want this soon after a tap. */
export async function jumpToUrl(url: string, onFail?: () => void): Promise<void> {
  await preparePayPage().open(url, () => onFail?.())
}

/** Nowhere here can a form that the server has built be posted: the caller says what to do. */
export function submitPayForm(_form: unknown, onFail?: () => void): void {
  onFail?.()
}
