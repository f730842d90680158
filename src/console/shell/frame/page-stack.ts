import { StackRouter, type StackRouterOptions } from 'expo-router'

/** How many pages a clerk can leave one by one; the browser's own history reaches further back. */
const DEPTH = 20

/**
 * A stack that forgets its oldest pages: a clerk opens hundreds a day, and the router keeps objects
 * for each. It says how long it would be, for only a longer one is a new entry of the browser.
 */
export function PageStack(options: StackRouterOptions): ReturnType<typeof StackRouter> {
  const router = StackRouter(options)
  return {
    ...router,
    getStateForAction(state, action, config) {
      const next = router.getStateForAction(state, action, config)
      if (next?.stale !== false || next.routes === state.routes) return next
      const length = lengthOf(state) + next.routes.length - state.routes.length
      const routes = next.routes.slice(-DEPTH)
      const history = { length } as unknown[]
      return { ...next, routes, history, index: next.index - next.routes.length + routes.length }
    },
  }
}

const lengthOf = ({ history, routes }: { history?: unknown[]; routes: unknown[] }) =>
  (history ?? routes).length
