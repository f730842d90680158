/// <reference types="expo/types" />
import { registerRootComponent } from 'expo'
import { ExpoRoot } from 'expo-router'
import { isAdminRoute } from './console/shell/console-routes'

/** All routes of the consoles, at hand from the start: each is a line. The apps' are not built. */
const routes = require.context(
  './app',
  true,
  /^\.\/(_layout|\+not-found|branch-register|scan-login|(admin|branch|hospital)\/.+)\.tsx$/,
)

// The bare address leads to the account's own console.
if (!isAdminRoute(location.pathname)) history.replaceState(history.state, '', '/admin')

registerRootComponent(() => <ExpoRoot context={routes} />)

// The open page's own script and the icons come while the frame is drawn.
const page = `.${location.pathname}.tsx`
if (routes.keys().includes(page)) routes(page).default.load?.()
import('./core/ui/icon/glyphs').catch(() => {})
