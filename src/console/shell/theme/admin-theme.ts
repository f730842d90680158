import { safeObject } from '@/core/format/safe'
import { clampForeground, clampPrimary, isValidColor, luminance, PALE_INK } from './color-math'

export const DEFAULT_ADMIN_THEME = {
  bg: '#E8ECEA',
  sidebar: '#1E5B45',
  primary: '#2E7D5F',
  fg: '#1E2B26',
  title: '#1E2B26',
  titleSoft: '#6B7C74',
  border: '#E3EFE9',
}

export type AdminTheme = typeof DEFAULT_ADMIN_THEME
export type ThemeKey = keyof AdminTheme

type ColorField = { key: ThemeKey; label: string; hint: string; presets: string[] }

export const THEME_COLOR_FIELDS: ColorField[] = [
  {
    key: 'bg',
    label: '页面背景色',
    hint: '后台内容区与整体页面的底色',
    presets: ['#F4F7F5', '#FFFFFF', '#F7F3EC', '#EDF2F7', '#FDF3F3', '#17191C'],
  },
  {
    key: 'sidebar',
    label: '侧边栏底色',
    hint: '左侧导航栏的底色',
    presets: ['#1F4D3E', '#2F3542', '#1E3A5F', '#111111', '#3D1F4D'],
  },
  {
    key: 'primary',
    label: '主色',
    hint: '按钮、选中态、高亮行的主色调；过亮会自动加深以保证文字可读',
    presets: ['#2E7D5F', '#2563EB', '#7C3AED', '#EA580C', '#0EA5E9'],
  },
  {
    key: 'fg',
    label: '正文文字色',
    hint: '正文与常规文字颜色；与背景过近时会自动微调保证可读',
    presets: ['#1E2B26', '#2F3E37', '#111C18', '#45544C', '#5B4134'],
  },
  {
    key: 'title',
    label: '标题文字色',
    hint: '页面标题与强调文字颜色；与背景过近时会自动微调',
    presets: ['#1E2B26', '#0E1B16', '#25332D', '#3A2F2A', '#1F2940'],
  },
  {
    key: 'titleSoft',
    label: '次要文字色',
    hint: '辅助说明、弱化信息与提示文字颜色',
    presets: ['#6B7C74', '#7A8A83', '#8B9790', '#5F6E67', '#94867C'],
  },
  {
    key: 'border',
    label: '边框 / 分隔线色',
    hint: '卡片、表格与分隔线的描边颜色',
    presets: ['#E3EFE9', '#D8E4DE', '#C9DAD2', '#E7E2D9', '#DDE4ED'],
  },
]

export const isDark = (color: string) => luminance(color) < 0.45

/** The colours that go with a background. */
export const deriveFgVars = (bg: string) =>
  isDark(bg)
    ? { fg: PALE_INK, title: '#F2F5F3', titleSoft: '#B8C4BD', border: '#3E454B', card: '#232A31' }
    : { fg: '#1E2B26', title: '#1E2B26', titleSoft: '#6B7C74', border: '#E3EFE9', card: '#FFFFFF' }

/** A theme of whatever was stored. */
export function normalize(raw: unknown): AdminTheme {
  const given = (key: string) => {
    const color = safeObject(raw)[key]
    return typeof color === 'string' && isValidColor(color) ? color.trim() : undefined
  }
  const fallback = {
    ...DEFAULT_ADMIN_THEME,
    ...deriveFgVars(given('bg') ?? DEFAULT_ADMIN_THEME.bg),
  }
  const colors = THEME_COLOR_FIELDS.map(({ key }) => [key, given(key) ?? fallback[key]])
  return Object.fromEntries(colors)
}

export const clampTheme = (theme: AdminTheme): AdminTheme => ({
  ...theme,
  primary: clampPrimary(theme.primary),
  fg: clampForeground(theme.fg, theme.bg),
  title: clampForeground(theme.title, theme.bg),
})

// The page's own storage answers at once, so the first picture has the account's colours. Phones
// have none, and a browser may refuse it: the theme then lasts as long as the page.

type UserId = number | string

const storageKeyFor = (userId: UserId) => `admin_theme_${userId}`

export function loadAdminTheme(userId: UserId) {
  try {
    return normalize(JSON.parse(localStorage.getItem(storageKeyFor(userId)) ?? '{}'))
  } catch {
    return DEFAULT_ADMIN_THEME
  }
}

export function saveAdminTheme(userId: UserId, theme: AdminTheme) {
  try {
    localStorage.setItem(storageKeyFor(userId), JSON.stringify(normalize(theme)))
  } catch {}
}

export function clearAdminTheme(userId: UserId) {
  try {
    localStorage.removeItem(storageKeyFor(userId))
  } catch {}
}
