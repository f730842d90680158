import { useWindowDimensions } from 'react-native'

/** The window width below which a console's two columns become one. */
const MOBILE_BREAKPOINT = 900

/** The phone apps have none. */
const userAgent = () => globalThis.navigator?.userAgent ?? ''

const isBrowser = () => userAgent().startsWith('Mozilla/')

/** Follows the device: a narrow window on a computer is no phone. */
export const isMobileBrowser = () =>
  isBrowser() && /Android|iPhone|iPad|iPod|Mobile|HarmonyOS/i.test(userAgent())

export const isComputer = () => isBrowser() && !isMobileBrowser()

/** Follows the width of a browser's window. */
export function useIsMobile() {
  const { width } = useWindowDimensions()
  return isBrowser() && width < MOBILE_BREAKPOINT
}
