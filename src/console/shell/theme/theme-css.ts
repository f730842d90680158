import { type ColorToken, colors, palette, type Tone } from '@/core/ui/theme'
import { type AdminTheme, deriveFgVars, isDark } from './admin-theme'
import { contrast, lifted, mix, standingOut } from './color-math'

const READABLE = 4.6

/** The ground of the sidebar. Its words are white, whatever ground was chosen for them. */
export const sidebarGround = ({ sidebar }: AdminTheme) =>
  standingOut(sidebar, [palette.white], 7, palette.black)

const TONES = Object.keys(colors).filter((name) => `${name}-soft` in colors) as Tone[]

/**
 * The tokens of global.css under a theme. A theme's own bounds leave room for texts that nobody
 * could read, above all on a dark page: each is moved as far as it must be, and no further.
 */
export function tokensOf(theme: AdminTheme) {
  const dark = isDark(theme.bg)
  const derived = deriveFgVars(theme.bg)
  const { card } = derived
  const far = dark ? palette.white : palette.black
  // A page of middle brightness has dark cards, and one colour of text has to do for both.
  const page = standingOut(theme.bg, [far], 9, card)
  const soft = (color: string) => mix(color, card, dark ? 0.2 : 0.1)
  const grounds = [card, page, soft(theme.primary)]
  const text = (color: string, ratio = READABLE) => standingOut(color, grounds, ratio, far)

  const vivid = (color: string) => (dark ? lifted(color, 0.36) : color)

  const ink = text(theme.fg, dark ? 11 : READABLE)
  const line = dark && contrast(theme.border, card) > 3 ? derived.border : theme.border
  const tokens: Partial<Record<ColorToken, string>> = {}
  for (const tone of dark ? TONES : []) {
    tokens[`${tone}-soft`] = soft(colors[tone])
    tokens[tone] = text(vivid(colors[tone]), 6)
  }
  return Object.assign(tokens, {
    page,
    surface: card,
    ink,
    muted: text(theme.titleSoft, dark ? 5.5 : READABLE),
    'muted-soft': mix(ink, card, 0.05),
    faint: mix(ink, card, 0.32),
    line,
    edge: mix(ink, line, 0.14),
    brand: text(vivid(theme.primary), dark ? 5.5 : READABLE),
    'brand-soft': soft(theme.primary),
    'brand-deep': text(vivid(theme.primary), 7),
    price: text(vivid(colors.price)),
    ...(dark && { 'warning-line': mix(colors.warning, card, 0.5) }),
    /** The page's style sheet makes this the ink of headings. */
    heading: text(theme.title, dark ? 12 : READABLE),
  })
}

function propertiesOf(theme: AdminTheme): Record<string, string> {
  const { bg, sidebar, primary, fg, title, titleSoft, border } = theme
  const tokens = Object.entries(tokensOf(theme)).map(([name, color]) => [`--color-${name}`, color])
  return {
    '--admin-bg': bg,
    '--admin-sidebar': sidebar,
    '--admin-primary': primary,
    '--admin-fg': fg,
    '--admin-fg-muted': titleSoft,
    '--admin-card': deriveFgVars(bg).card,
    '--admin-border': border,
    '--admin-title': title,
    '--admin-title-soft': titleSoft,
    '--accent': primary,
    '--focus': primary,
    '--color-accent': primary,
    '--color-focus': primary,
    '--color-accent-hover': `color-mix(in oklab, ${primary} 90%, white)`,
    '--color-accent-soft': `color-mix(in oklab, ${primary} 15%, transparent)`,
    '--color-accent-soft-foreground': primary,
    ...Object.fromEntries(tokens),
    // Scroll bars, and the browser's own pickers.
    'color-scheme': isDark(bg) ? 'dark' : 'light',
  }
}

/** Colours the whole page, dialogs included, and gives the function that takes that back. */
export function applyAdminThemeCss(theme: AdminTheme) {
  const style = globalThis.document?.documentElement?.style
  const properties = Object.entries(propertiesOf(theme))
  for (const [name, value] of properties) style?.setProperty(name, value)
  return () => {
    for (const [name] of properties) style?.removeProperty(name)
  }
}
