import { type ColorToken, colors } from '../theme'
import { useGlyph } from './glyph-store'
import type { IconName } from './glyphs'

export type IconProps = {
  name: IconName
  size?: number
  /** A colour token; `color` is for the exact colours that status tables and settings carry. */
  tone?: ColorToken
  color?: string
}

/** Icons are decoration: the control around them carries the label. */
export function useDrawing({ name, size = 16, tone = 'ink', color }: IconProps) {
  // One that is still to come leaves its place free.
  const [width, height, , , path] = useGlyph(name)?.icon ?? [size, size, [], '', []]
  return {
    size,
    fill: color ?? colors[tone],
    viewBox: `0 0 ${width} ${height}`,
    paths: Array.isArray(path) ? path : [path],
  }
}
