import { router } from 'expo-router'
import { BackHandler } from 'react-native'

// Phones have no history beside the router's. Their back button is Android's.

export const backToEarlierPage = () => false

export const holdTab = () => () => {}

let catchers: (() => void)[] = []
let subscription: ReturnType<typeof BackHandler.addEventListener> | undefined

/**
 * Hands the back button to `onBack` until the result is called. A layer has it before any page,
 * whichever came first, and the newest layer before the others.
 */
export function catchBackButton(onBack: () => void, by: 'layer' | 'page' = 'layer') {
  catchers = by === 'layer' ? [...catchers, onBack] : [onBack, ...catchers]
  // This listener is added later than the navigation's own: the newest is asked first.
  subscription ??= BackHandler.addEventListener('hardwareBackPress', () => {
    catchers.at(-1)?.()
    return true
  })
  return () => {
    catchers = catchers.filter((other) => other !== onBack)
    if (catchers.length > 0) return
    subscription?.remove()
    subscription = undefined
  }
}

/** Does what the back button does when nobody catches it. */
export function passBackButton() {
  if (router.canGoBack()) router.back()
  else BackHandler.exitApp()
}
