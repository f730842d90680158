import { useCSSVariable } from 'uniwind'
import { type ColorToken, colors } from './theme'

/**
 * Gives a colour token as a value, for what takes no class. It follows the theme, as the classes
 * do.
 */
export function useColor(token: ColorToken): string {
  return String(useCSSVariable(`--color-${token}`) ?? colors[token])
}
