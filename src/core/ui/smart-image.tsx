import { useEffect, useRef, useState } from 'react'
import { type StyleProp, View, type ViewStyle } from 'react-native'
import { signAnew } from '@/core/api/sign-anew'
import { Icon } from './icon/icon'
import { Picture, type PictureProps } from './picture'
import { palette } from './theme'

type Props = {
  uri?: string | null
  style?: StyleProp<ViewStyle>
  className?: string
  contentFit?: 'cover' | 'contain'
  /** Called when the picture cannot be had; a placeholder stands in its place. */
  onLoadError?: () => void
  onSize?: PictureProps['onSize']
  label?: string
  /** Loads the picture also while it is far out of sight. */
  eager?: boolean
}

type Source = {
  given: string
  address: string
  state: 'as given' | 'renewed' | 'asked again' | 'failed'
}

/** How long a weak line has to recover before a lost picture is asked for again, in ms. */
const PAUSE = 1500

const sourceOf = (given: string): Source => ({ given, address: given, state: 'as given' })

/**
 * Shows a stored picture, whose address expires. One that does not load is signed anew, or else
 * asked for again, but once each: a missing file would otherwise ask for ever.
 */
export function SmartImage({
  uri,
  style,
  className = '',
  contentFit = 'cover',
  onLoadError,
  onSize,
  label,
  eager,
}: Props) {
  const given = uri ?? ''
  const [source, setSource] = useState(() => sourceOf(given))
  if (source.given !== given) setSource(sourceOf(given))

  // An answer for a picture that is no longer shown must not touch the one that is.
  const shown = useRef<string>(null)
  useEffect(() => {
    shown.current = given
    return () => {
      shown.current = null
    }
  }, [given])

  const { address, state } = source
  const renew = async () => {
    const fresh = state === 'as given' ? await signAnew(address) : null
    const isLast = state === 'asked again'
    if (!fresh && !isLast) await new Promise((resolve) => setTimeout(resolve, PAUSE))
    if (shown.current !== given) return
    if (fresh) {
      setSource({ given, address: fresh, state: 'renewed' })
    } else if (!isLast) {
      setSource({ given, address, state: 'asked again' })
    } else {
      setSource({ given, address, state: 'failed' })
      onLoadError?.()
    }
  }

  if (!address || state === 'failed') {
    return (
      <View
        className={`items-center justify-center border border-line ${className}`}
        style={[style, { backgroundColor: palette.pictureGround }]}
      >
        <Icon name="image" tone="muted" size={18} />
      </View>
    )
  }
  return (
    <View className={`overflow-hidden ${className}`} style={style}>
      <Picture
        key={`${state} ${address}`}
        uri={address}
        fit={contentFit}
        label={label}
        eager={eager}
        onError={renew}
        onSize={onSize}
      />
    </View>
  )
}
