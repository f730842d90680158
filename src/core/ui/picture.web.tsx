import { useState } from 'react'
import type { PictureProps } from './picture'

/**
 * Shows a picture by the browser's own image, which loads only what comes near the screen and
 * decodes off the main thread.
 */
export function Picture({ uri, fit, onError, onSize, label = '', eager }: PictureProps) {
  const [isLost, setLost] = useState(false)
  return (
    <img
      // The attribute `loading` comes before the address: some browsers begin to load the moment
      // that is set.
      loading={eager ? 'eager' : 'lazy'}
      src={uri}
      alt={label}
      decoding="async"
      draggable={false}
      onLoad={({ currentTarget: image }) => {
        onSize?.({ width: image.naturalWidth, height: image.naturalHeight })
      }}
      onError={() => {
        setLost(true)
        onError()
      }}
      style={{
        position: 'absolute',
        inset: 0,
        width: '100%',
        height: '100%',
        objectFit: fit,
        // The browser's own sign of a broken picture would stand here until another address is tried.
        opacity: isLost ? 0 : 1,
      }}
    />
  )
}
