import type { ColorToken } from './theme'

// The browser looks the variable up where it is used: nothing is drawn again for a theme.
export const useColor = (token: ColorToken): string => `var(--color-${token})`
