import { type ColorToken, colors } from '../theme'
import { GLYPHS, type IconName } from './glyphs'

export type IconProps = {
  name: IconName
  size?: number
  /** A colour token; `color` is for the exact colours that status tables and settings carry. */
  tone?: ColorToken
  color?: string
}

/** Icons are decoration: the control around them carries the label. */
export function drawing({ name, size = 16, tone = 'ink', color }: IconProps) {
  const [width, height, , , path] = GLYPHS[name].icon
  return {
    size,
    fill: color ?? colors[tone],
    viewBox: `0 0 ${width} ${height}`,
    paths: Array.isArray(path) ? path : [path],
  }
}
