import { useEffect, useState } from 'react'
import { Keyboard } from 'react-native'

/** True while the on-screen keyboard of a phone is open; browsers do not tell. */
export function useKeyboardShown() {
  const [isShown, setShown] = useState(false)
  useEffect(() => {
    const subscriptions = [
      Keyboard.addListener('keyboardDidShow', () => setShown(true)),
      Keyboard.addListener('keyboardDidHide', () => setShown(false)),
    ]
    return () => {
      for (const subscription of subscriptions) subscription.remove()
    }
  }, [])
  return isShown
}
