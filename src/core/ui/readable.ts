const ENOUGH = 4.5
const HEX = /^#[0-9a-f]{6}$/i

const channels = (hex: string) => [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16))

function luminance(hex: string) {
  const [red, green, blue] = channels(hex).map((value) =>
    value <= 10 ? value / 255 / 12.92 : ((value / 255 + 0.055) / 1.055) ** 2.4,
  )
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

function darkenedAgainst(dark: string, light: string) {
  let shade = dark
  while ((luminance(light) + 0.05) / (luminance(shade) + 0.05) < ENOUGH && luminance(shade) > 0) {
    const darker = channels(shade).map((value) => Math.floor(value * 0.96))
    shade = `#${darker.map((value) => value.toString(16).padStart(2, '0')).join('')}`
  }
  return shade
}

/** A text's colour and its ground, the darker of them darkened until old eyes can read it. */
export function readable({ color, bg }: { color: string; bg: string }) {
  if (!HEX.test(color) || !HEX.test(bg)) return { color, bg }
  return luminance(color) <= luminance(bg)
    ? { color: darkenedAgainst(color, bg), bg }
    : { color, bg: darkenedAgainst(bg, color) }
}
