// What the styling library takes from the colour library "culori" in browsers: it reads colours
// that the browser has computed. This stands in for it there and saves 27 KB on the first visit.
const normalizeColor = require('@react-native/normalize-colors')

const digits = (color) => (color >>> 0).toString(16).padStart(8, '0')

exports.parse = (text) => {
  const color = typeof text === 'string' ? normalizeColor(text) : null
  return color === null ? undefined : { color, alpha: (color & 255) / 255 }
}
exports.formatHex = ({ color }) => `#${digits(color).slice(0, 6)}`
exports.formatHex8 = ({ color }) => `#${digits(color)}`
