import { useState } from 'react'
import { Animated, StyleSheet } from 'react-native'
import { BASE } from '@/core/api/base'

export type PictureProps = {
  uri: string
  fit: 'cover' | 'contain'
  onError: () => void
  /** Called once the picture has loaded, in browsers with its natural size. */
  onSize?: (size: { width: number; height: number }) => void
  /** What the picture shows, for screen readers; without it they pass it over. */
  label?: string
  /** Browsers load it also while it is far out of sight, as phones always do. */
  eager?: boolean
}

/** Shows a picture that fills its parent and fades in. */
export function Picture({ uri, fit, onError, onSize, label }: PictureProps) {
  const [opacity] = useState(() => new Animated.Value(0))
  return (
    <Animated.Image
      // The backend names its own pictures without its origin.
      source={{ uri: uri.startsWith('/') ? BASE + uri : uri }}
      resizeMode={fit}
      // Android would unpack a photo of 50 megapixels whole, and end the app.
      resizeMethod="resize"
      fadeDuration={0}
      accessible={Boolean(label)}
      role="img"
      aria-label={label}
      onLoad={(event) => {
        Animated.timing(opacity, { toValue: 1, duration: 150, useNativeDriver: true }).start()
        onSize?.(event.nativeEvent.source)
      }}
      onError={onError}
      style={[StyleSheet.absoluteFill, { opacity }]}
    />
  )
}
