import type { ReactNode } from 'react'

/** The layers from bottom to top; the screens lie below them all. */
const LAYERS = ['sheet', 'dialog', 'toast'] as const

export type OverlayProps = {
  layer: (typeof LAYERS)[number]
  /** What a screen reader calls the overlay. */
  label?: string
  testID?: string
  /** The overlay is kept, but not shown. */
  hidden?: boolean
  /** Called by Escape, the browser's back button and Android's back key. */
  onClose?: () => void
  /** Called by Enter on a computer, unless what has the focus has a use of its own for it. */
  onEnter?: () => void
  children: ReactNode
}

type Overlay = Pick<OverlayProps, 'layer' | 'hidden'> & { id: string }

/**
 * Puts an overlay among the others: in the place of the one with its id, else on top of its layer.
 */
export function withOverlay<T extends Overlay>(overlays: T[], overlay: T) {
  const next = overlays.some(({ id }) => id === overlay.id)
    ? overlays.map((old) => (old.id === overlay.id ? overlay : old))
    : [...overlays, overlay]
  return next.sort((a, b) => LAYERS.indexOf(a.layer) - LAYERS.indexOf(b.layer))
}

export function withoutOverlay<T extends Overlay>(overlays: T[], id: string) {
  return overlays.filter((overlay) => overlay.id !== id)
}

/** The overlay that takes all input. Toasts take none. */
export function topModal<T extends Overlay>(overlays: T[]) {
  return overlays.filter(({ layer, hidden }) => layer !== 'toast' && !hidden).at(-1)
}
