/**
 * The colour tokens of global.css as they are without a theme; theme.test.ts keeps the two lists
 * the same. Screens take them as classes, or from `useColor`, so that they follow a theme.
 */
export const colors = {
  brand: '#2e7d5f',
  'brand-soft': '#ecf7f1',
  'brand-deep': '#1e5b45',
  page: '#f2f7f4',
  surface: '#ffffff',
  ink: '#1e2b26',
  muted: '#5c6d65',
  'muted-soft': '#f0f3f1',
  faint: '#b4c2bb',
  line: '#e3efe9',
  edge: '#c7d6cf',
  price: '#c2410c',
  success: '#276f54',
  'success-soft': '#d1fae5',
  warning: '#b45309',
  'warning-soft': '#fef3e2',
  'warning-line': '#f5d9a8',
  danger: '#b91c1c',
  'danger-soft': '#fee2e2',
  info: '#1d4ed8',
  'info-soft': '#dbeafe',
  neutral: '#374151',
  'neutral-soft': '#e5e7eb',
  orange: '#c2410c',
  'orange-soft': '#ffedd5',
  teal: '#0f766e',
  'teal-soft': '#e0f2f1',
  cyan: '#0e7490',
  'cyan-soft': '#e0f2f7',
  sky: '#0369a1',
  'sky-soft': '#e0f2fe',
  navy: '#1d5f8c',
  'navy-soft': '#e3f0f9',
  plum: '#6d4fa3',
  'plum-soft': '#efe9f7',
  violet: '#7c3aed',
  'violet-soft': '#f3e8ff',
  pink: '#be185d',
  'pink-soft': '#fce7f3',
} as const

export type ColorToken = keyof typeof colors

/** A token that has a soft ground to be read on. Statuses and kinds of things name one. */
export type Tone = { [T in ColorToken]: `${T}-soft` extends ColorToken ? T : never }[ColorToken]

/** What no theme changes: other companies' colours, and what is drawn on pictures and maps. */
export const palette = {
  wechat: '#07c160',
  alipay: '#1677ff',
  qq: '#12b7f5',
  /** Pins of the caregiver's map: the own position, and the orders by their state. */
  pinOwn: '#3478f6',
  pinOpen: '#f59e0b',
  pinTaken: '#2e7d5f',
  pinDone: '#6b7280',
  star: '#f59e0b',
  medal: { gold: '#b58a3c', silver: '#9aa5a0', bronze: '#b07d4f' },
  /** The card of each level of membership. */
  member: {
    normal: { ground: '#4b5563', accent: '#d1d5db' },
    silver: { ground: '#56657a', accent: '#e2e8f0' },
    gold: { ground: '#755b14', accent: '#f5d67b' },
  },
  white: '#ffffff',
  black: '#000000',
  /** The text of a composed ad and of a mall banner, until somebody picks another colour. */
  adText: '#111827',
  adAccent: '#f43f5e',
  /** The colours that the editor of a composed ad offers. */
  adSwatches: [
    '#111827',
    '#FFFFFF',
    '#F43F5E',
    '#EF4444',
    '#F97316',
    '#F59E0B',
    '#10B981',
    '#14B8A6',
    '#3B82F6',
    '#6366F1',
    '#8B5CF6',
    '#EC4899',
    '#6B7280',
  ],
  /** The colours of the hospitals' console, in place of the apps' green. */
  hospital: {
    accent: '#0e7490',
    deep: '#155e75',
    soft: '#e6f1f4',
    sidebar: '#0a4a5c',
    banner: '#fef9e7',
  },
  mallBanner: '#1e5b45',
  festival: '#b8406f',
  /** The ground on which a picture is still to come, whatever lies below it. */
  pictureGround: 'rgba(127, 127, 127, 0.06)',
  /** The phone that a console draws around a preview. */
  bezel: '#0b0f14',
  /** The frame around the part of a form to which a problem has led. */
  located: '#f59e0b',
  locatedGround: 'rgba(245, 158, 11, 0.1)',
  signatureInk: '#1f2937',
  documentInk: '#111827',
  watermark: 'rgba(255, 255, 255, 0.8)',
  watermarkOutline: 'rgba(0, 0, 0, 0.6)',
  mapGround: '#e7f0ea',
  mapGrid: '#d3e1d9',
  mapScaleGround: 'rgba(255, 255, 255, 0.85)',
  mapDefaultPin: '#3478f6',
  mapAccuracy: 'rgba(52, 120, 246, 0.12)',
  mapAccuracyEdge: 'rgba(52, 120, 246, 0.35)',
  /** The slider captcha's piece, which has to stand out on any picture, and what moves it. */
  puzzle: '#1a7ae0',
  /** The call cards and the dial panel on the caregiver's trip. */
  nightCall: {
    card: '#122a21',
    soft: '#1d3d31',
    line: '#24443a',
    ink: '#ffffff',
    muted: '#a9bdb3',
    brand: '#4ecb93',
    onBrand: '#0b1f17',
    warning: '#fbbf24',
    danger: '#fca5a5',
  },
  /** Over a screen that lies under a sheet or a dialog. */
  scrim: 'rgba(15, 30, 24, 0.45)',
} as const

export const shadows = {
  card: '0px 2px 12px rgba(46, 125, 95, 0.07)',
  bar: '0px -4px 16px rgba(30, 43, 38, 0.1)',
  column: '0px 0px 40px rgba(15, 30, 24, 0.08)',
  floating: '0px 4px 16px rgba(15, 30, 24, 0.18)',
} as const
