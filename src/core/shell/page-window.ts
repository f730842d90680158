/** What the window shows until the page itself is there. It must read well on a phone, too. */
const WAITING = `<!doctype html><meta name="viewport" content="width=device-width">
<title>请稍候</title><p>正在打开页面，请稍候…`

/**
 * Opens a browser's window for a page whose address has to be asked for first. Browsers open
 * windows only within a tap, so nothing may wait before this. Null where windows are blocked.
 */
export function openPageWindow(): Window | null {
  const page = window.open('', '_blank', 'popup,width=420,height=680')
  page?.document.write(WAITING)
  return page
}
