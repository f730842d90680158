import { createContext, type ReactNode, use, useLayoutEffect, useState } from 'react'
import {
  type AdminTheme,
  clampTheme,
  clearAdminTheme,
  DEFAULT_ADMIN_THEME,
  loadAdminTheme,
  normalize,
  saveAdminTheme,
} from './admin-theme'
import { applyAdminThemeCss } from './theme-css'

const ThemeContext = createContext({
  theme: DEFAULT_ADMIN_THEME,
  /** Sets the theme. True when a colour had to be adjusted. */
  setTheme: (_: AdminTheme): boolean => false,
  resetTheme: () => {},
})

export const useAdminTheme = () => use(ThemeContext)

type Props = { userId?: number | string; children: ReactNode }

const heldFor = (userId: Props['userId']) => ({
  userId,
  theme: userId === undefined ? DEFAULT_ADMIN_THEME : loadAdminTheme(userId),
})

/** Each account on a computer has its own colours, for as long as its console is open. */
export function AdminThemeProvider({ userId, children }: Props) {
  const [held, setHeld] = useState(() => heldFor(userId))
  if (held.userId !== userId) setHeld(heldFor(userId))
  const { theme } = held
  useLayoutEffect(() => applyAdminThemeCss(normalize(theme)), [theme])

  function setTheme(wish: AdminTheme) {
    const next = clampTheme(wish)
    setHeld({ userId, theme: next })
    if (userId !== undefined) saveAdminTheme(userId, next)
    return next.primary !== wish.primary || next.fg !== wish.fg || next.title !== wish.title
  }

  function resetTheme() {
    setHeld({ userId, theme: DEFAULT_ADMIN_THEME })
    if (userId !== undefined) clearAdminTheme(userId)
  }

  return <ThemeContext value={{ theme, setTheme, resetTheme }}>{children}</ThemeContext>
}
