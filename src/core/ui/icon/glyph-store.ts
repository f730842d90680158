import { useSyncExternalStore } from 'react'
import { loadScript } from '../../shell/load-script'
import { createSignal } from '../../signal'
import { FIRST_GLYPHS } from './first-glyphs'
import type { GLYPHS } from './glyphs'

export type Glyph = (typeof GLYPHS)[keyof typeof GLYPHS]

const glyphs = new Map<string, Glyph>(Object.entries(FIRST_GLYPHS))
const arrivals = createSignal()

/** What draws an icon: nothing until it has come, and for a name that no icon has. */
export function useGlyph(name = '') {
  return useSyncExternalStore(
    (redraw) => {
      // Icons are decoration: without a network they stay away, and the next one tries again.
      if (name && !glyphs.has(name)) load(name).catch(() => {})
      return arrivals.listen(redraw)
    },
    () => glyphs.get(name),
  )
}

async function load(name: string) {
  const { GLYPHS } = await loadScript(() => import('./glyphs'))
  for (const [key, glyph] of Object.entries(GLYPHS)) glyphs.set(key, glyph)
  if (!glyphs.has(name)) await loadFromWholeSet(name)
  arrivals.emit()
}

/**
 * Loads an icon by a name that nobody here has written: people at the console may take any of the
 * set, which is large.
 */
async function loadFromWholeSet(name: string) {
  const all: Record<string, unknown> = await import('@fortawesome/free-solid-svg-icons')
  const words = name.split('-').map((word) => word.charAt(0).toUpperCase() + word.slice(1))
  const glyph = all[`fa${words.join('')}`]
  if (glyph) glyphs.set(name, glyph as Glyph)
}
