import { useState } from 'react'
import { View } from 'react-native'
import { Picture } from '@/core/ui/picture'
import { AUTH_BG_IMAGE } from './login-config'

/** Lies under a login page, pale enough to read on. The page does not wait for it. */
export function AuthBackground() {
  const [isShown, setShown] = useState(true)
  return (
    <View className="absolute inset-0 overflow-hidden bg-page" style={{ pointerEvents: 'none' }}>
      {isShown && <Picture uri={AUTH_BG_IMAGE} fit="cover" onError={() => setShown(false)} />}
      <View className="absolute inset-0 bg-surface/82" />
    </View>
  )
}
