// sRGB, and relative luminance as WCAG has it.

export const PALE_INK = '#ECF1EE'

export const isValidColor = (text: string) => /^#([\da-f]{3}|[\da-f]{6})$/i.test(text.trim())

function channels(color: string) {
  const digits = color.trim().slice(1)
  const six = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits
  return [0, 2, 4].map((at) => Number.parseInt(six.slice(at, at + 2), 16))
}

const written = (values: number[]) =>
  `#${values
    .map((value) =>
      Math.min(255, Math.max(0, Math.round(value)))
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')}`

/** A colour in the six digits that a browser's colour well wants. */
export const longForm = (color: string) => written(channels(color))

function toLinear(channel: number) {
  const x = channel / 255
  return x <= 0.04045 ? x / 12.92 : ((x + 0.055) / 1.055) ** 2.4
}

const toChannel = (y: number) => 255 * (y <= 0.0031308 ? 12.92 * y : 1.055 * y ** (1 / 2.4) - 0.055)

export function luminance(color: string) {
  const [red = 0, green = 0, blue = 0] = channels(color).map(toLinear)
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

/**
 * The colour at another brightness. A channel that is full stays so, and the colour ends below the
 * target. Black becomes a grey.
 */
function scaled(color: string, target: number) {
  const own = luminance(color)
  return written(
    channels(color).map((one) => toChannel(own ? (toLinear(one) * target) / own : target)),
  )
}

export function clampPrimary(color: string) {
  if (!isValidColor(color)) return color
  const own = luminance(color)
  const target = Math.min(0.62, Math.max(0.15, own))
  return Math.abs(own - target) < 0.0001 ? color.trim() : scaled(color, target)
}

const LEAST_GAP = 0.18

export function clampForeground(color: string, background: string) {
  if (!isValidColor(color) || !isValidColor(background)) return color
  const own = luminance(color)
  const ground = luminance(background)
  if (Math.abs(own - ground) >= LEAST_GAP) return color.trim()
  if (own < 0.02) return PALE_INK
  return scaled(color, ground >= 0.5 ? ground - LEAST_GAP : ground + LEAST_GAP)
}

/** The colour, at least so bright and of the same hue: white alone would make it pale. */
export const lifted = (color: string, least: number) =>
  luminance(color) < least ? scaled(color, least) : color

/** Mixes `share` of the first colour with the rest of the second. */
export function mix(color: string, other: string, share: number) {
  const rest = channels(other)
  return written(channels(color).map((value, at) => value * share + rest[at]! * (1 - share)))
}

export function contrast(one: string, other: string) {
  const a = luminance(one) + 0.05
  const b = luminance(other) + 0.05
  return Math.max(a / b, b / a)
}

/** The colour, moved towards `far` only until it stands out from all the grounds. */
export function standingOut(color: string, grounds: string[], ratio: number, far: string) {
  for (let share = 100; share > 0; share -= 2) {
    const shade = mix(color, far, share / 100)
    if (grounds.every((ground) => contrast(shade, ground) >= ratio)) return shade
  }
  return far
}
