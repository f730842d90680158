/**
 * The colour tokens of global.css for the few places that need a value instead of a class
 * (icons, switches, the status bar). theme.test.ts keeps the two lists the same.
 */
export const colors = {
  brand: '#2e7d5f',
  'brand-soft': '#ecf7f1',
  page: '#f2f7f4',
  surface: '#ffffff',
  ink: '#1e2b26',
  muted: '#5c6d65',
  line: '#e3efe9',
  edge: '#c7d6cf',
  warning: '#b45309',
  'warning-soft': '#fef3e2',
  danger: '#b91c1c',
  'danger-soft': '#fee2e2',
  info: '#1d4ed8',
  'info-soft': '#dbeafe',
} as const

export type ColorToken = keyof typeof colors
