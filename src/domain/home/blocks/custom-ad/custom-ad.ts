/** An ad that was composed at the console instead of being one picture. */
export interface CustomAd {
  mainTitle?: string
  subtitle?: string
  coverUrl?: string
  badgeText?: string
  /** The colour of the badge and of the button. */
  badgeColor?: string
  textColor?: string
  bgColor?: string
  textAlign?: string
  buttonText?: string
  richBlocks?: RichBlock[]

  jumpType?: 'none' | 'internal' | 'external'
  /** A path of the app, or a web address. */
  jumpTarget?: string

  /** Whether the ad is on. The backend hands it to the apps only then, and within its times. */
  status?: 'on' | 'off'
  startAt?: string
  endAt?: string
}

export interface RichBlock {
  kind: 'p' | 'h2' | 'h3' | 'quote' | 'hr' | 'image' | 'ul' | 'ol'
  text?: string
  /** The entries of a list. */
  items?: string[]
  /** The address of a picture. */
  src?: string
  caption?: string
}

const HEX_COLOR = /^#([0-9a-f]{3}|[0-9a-f]{6})$/i

/** Gives a colour that somebody typed, when it is one that every platform draws. */
export function safeColor(value: unknown, fallback: string): string {
  const text = String(value ?? '').trim()
  return HEX_COLOR.test(text) ? text : fallback
}
