import type { ColorToken } from '../theme'
import { useColor } from '../use-color'
import { useGlyph } from './glyph-store'
import type { IconName } from './glyphs'

export type IconProps = {
  name: IconName
  size?: number
  /** A colour token; `color` is for those of the palette and of the backend's settings. */
  tone?: ColorToken
  color?: string
}

/** What an icon is drawn with. Icons are decoration: the control around them carries the label. */
export function useDrawing({ name, size = 16, tone = 'ink', color }: IconProps) {
  // One that is still to come leaves its place free.
  const [width, height, , , path] = useGlyph(name)?.icon ?? [size, size, [], '', []]
  const themed = useColor(tone)
  return {
    size,
    fill: color ?? themed,
    viewBox: `0 0 ${width} ${height}`,
    paths: Array.isArray(path) ? path : [path],
  }
}
