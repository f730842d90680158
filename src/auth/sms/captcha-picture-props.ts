import { palette } from '@/core/ui/theme'

export type CaptchaPictureProps = { svg: string; width: number; height: number }

export type OutlineProps = {
  /** Path data in the piece's own units. */
  outline: string
  width: number
  height: number
  scale: number
  glowing?: boolean
}

/** Room for the line, which lies half outside the piece, and for its glow. */
export const OUTLINE_SPACE = 5

export const LINE = { fill: 'none', stroke: palette.puzzle, strokeWidth: 3 }
export const GLOW = { ...LINE, strokeWidth: 7, strokeOpacity: 0.45 }
