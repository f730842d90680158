// Stands in browsers for "react-native-screens", the phones' own screens: the router sets its
// switches, then draws without it. This saves 5 KB on the first visit.
exports.featureFlags = { experiment: {} }
exports.screensEnabled = () => false
