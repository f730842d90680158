import { useWindowDimensions } from 'react-native'

/** The window width below which a console's two columns become one. */
const MOBILE_BREAKPOINT = 900

/** The browser's own name for itself; the phone apps have none. */
const userAgent = () => globalThis.navigator?.userAgent ?? ''

const isBrowser = () => userAgent().startsWith('Mozilla/')

/** Whether a phone shows the page. A narrow window on a computer is none. */
const isMobileBrowser = () =>
  isBrowser() && /Android|iPhone|iPad|iPod|Mobile|HarmonyOS/i.test(userAgent())

export const isComputer = () => isBrowser() && !isMobileBrowser()

/** Whether a browser's window is too narrow for two columns. */
export function useIsMobile() {
  const { width } = useWindowDimensions()
  return isBrowser() && width < MOBILE_BREAKPOINT
}
