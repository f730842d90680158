import type { Tone } from './theme'
import { useColor } from './use-color'

/** The colour of a text in this tone, and the ground that it stands on. */
export function useTone({ tone, solid = false }: { tone: Tone; solid?: boolean }) {
  return {
    color: useColor(solid ? 'surface' : tone),
    bg: useColor(solid ? tone : `${tone}-soft`),
  }
}
