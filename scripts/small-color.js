// What the router takes from the colour library "color" in browsers, for the bar of tabs and its
// badge. This stands in for it there and saves 7 KB on the first visit.
const normalizeColor = require('@react-native/normalize-colors')

const shade = (red, green, blue, opacity) => ({
  isDark: () => (red * 2126 + green * 7152 + blue * 722) / 10000 < 128,
  isLight: () => (red * 2126 + green * 7152 + blue * 722) / 10000 >= 128,
  alpha: (value) => (value === undefined ? opacity : shade(red, green, blue, value)),
  fade: (ratio) => shade(red, green, blue, opacity * (1 - ratio)),
  darken: (ratio) => shade(...[red, green, blue].map((part) => part * (1 - ratio)), opacity),
  string: () => `rgba(${red}, ${green}, ${blue}, ${opacity})`,
})

module.exports = (text) => {
  const color = normalizeColor(text) >>> 0
  return shade(color >>> 24, (color >>> 16) & 255, (color >>> 8) & 255, (color & 255) / 255)
}
