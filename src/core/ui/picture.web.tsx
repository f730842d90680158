import { useEffect, useRef, useState } from 'react'
import type { PictureProps } from './picture'

/**
 * Around the screen, and around each strip or page that scrolls in it. Left to itself, a browser
 * loads what lies three screens further down.
 */
const NEAR = { rootMargin: '50%', scrollMargin: '50%' }

/**
 * Shows a picture by the browser's own image, which decodes off the main thread. It loads once it is
 * scrolled to.
 */
export function Picture({ uri, fit, onError, onSize, label = '', eager }: PictureProps) {
  const [isLost, setLost] = useState(false)
  const [isNear, setNear] = useState(eager === true || !('IntersectionObserver' in globalThis))
  const element = useRef<HTMLImageElement>(null)
  useEffect(() => {
    if (isNear || !element.current) return
    const watcher = new IntersectionObserver(
      (seen) => seen.some((one) => one.isIntersecting) && setNear(true),
      NEAR,
    )
    watcher.observe(element.current)
    return () => watcher.disconnect()
  }, [isNear])

  return (
    <img
      ref={element}
      src={isNear ? uri : undefined}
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
        // The browser's own sign of a broken picture would stand here until another address is tried,
        // and its label until it loads.
        opacity: isLost || !isNear ? 0 : 1,
      }}
    />
  )
}
