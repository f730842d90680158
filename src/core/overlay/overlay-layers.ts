import type { ReactNode } from 'react'

/** From bottom to top; the screens lie below them all. */
const LAYERS = ['sheet', 'dialog', 'toast'] as const

export type OverlayProps = {
  layer: (typeof LAYERS)[number]
  /** What a screen reader calls it. */
  label?: string
  testID?: string
  /** Kept, but not shown. */
  hidden?: boolean
  /** For Escape, the browser's back button and Android's back key. */
  onClose?: () => void
  children: ReactNode
}

type Overlay = Pick<OverlayProps, 'layer' | 'hidden'> & { id: string }

/** Replaces the entry of the same id in its place; a new one comes on top of its layer. */
export function withOverlay<T extends Overlay>(overlays: T[], overlay: T) {
  const next = overlays.some(({ id }) => id === overlay.id)
    ? overlays.map((old) => (old.id === overlay.id ? overlay : old))
    : [...overlays, overlay]
  return next.sort((a, b) => LAYERS.indexOf(a.layer) - LAYERS.indexOf(b.layer))
}

export function withoutOverlay<T extends Overlay>(overlays: T[], id: string) {
  return overlays.filter((overlay) => overlay.id !== id)
}

/** The one that takes all input. Toasts take none. */
export function topModal<T extends Overlay>(overlays: T[]) {
  return overlays.filter(({ layer, hidden }) => layer !== 'toast' && !hidden).at(-1)
}
