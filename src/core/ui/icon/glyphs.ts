import { faArrowLeft } from '@fortawesome/free-solid-svg-icons/faArrowLeft'
import { faCompass } from '@fortawesome/free-solid-svg-icons/faCompass'

/** Every icon that the screens name. One import each, so that a build carries no other glyph. */
export const GLYPHS = {
  'arrow-left': faArrowLeft,
  compass: faCompass,
} as const

export type IconName = keyof typeof GLYPHS
