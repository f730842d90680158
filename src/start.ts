import 'expo-router/entry'

/**
 * Names what travels in a browser's first script, and is never called. The router needs every
 * layout to start, and would ask for the home only when those have come.
 */
export function firstScreen() {
  require('./app/_layout')
  require('./app/(caregiver)/_layout')
  require('./app/(family)/_layout')
  if (process.env.EXPO_PUBLIC_APP_FLAVOR !== 'caregiver') require('./app/(family)/index')
}
