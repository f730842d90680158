import { Dimensions } from 'react-native'

const PHONE = { window: Dimensions.get('window'), screen: Dimensions.get('screen') }
const DESK = { width: 1440, height: 900, scale: 1, fontScale: 1 }

function setUserAgent(userAgent: string | undefined) {
  globalThis.navigator ??= {} as Navigator
  Object.defineProperty(navigator, 'userAgent', { value: userAgent, configurable: true })
}

/** Puts the app into a computer's browser, or onto the phone that every test starts with. */
export function runOn(device: 'computer' | 'phone') {
  const isComputer = device === 'computer'
  setUserAgent(isComputer ? 'Mozilla/5.0 (Windows NT 10.0; Win64; x64)' : undefined)
  Dimensions.set(isComputer ? { window: DESK, screen: DESK } : PHONE)
}
