import { useEffect, useState } from 'react'
import { AccessibilityInfo } from 'react-native'

/** Whether the user has asked the system for less movement. */
export function useReducedMotion() {
  const [isReduced, setReduced] = useState(false)
  useEffect(() => {
    void AccessibilityInfo.isReduceMotionEnabled().then((isOn) => isOn && setReduced(true))
    const watch = AccessibilityInfo.addEventListener('reduceMotionChanged', setReduced)
    return () => watch?.remove()
  }, [])
  return isReduced
}
