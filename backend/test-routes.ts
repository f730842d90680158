// What the tests that try every route of the consoles have in common.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { isConsolePath, type WriteRule } from './core/guard'
import type { Login } from './core/levers'
import type { Platform } from './core/platform'
import { readWorkbook } from './core/spreadsheet'

export interface Route {
  method: string
  path: string
  rule: WriteRule
}

/** All that stand behind the guard, also those outside the consoles' three prefixes. */
export function consoleRoutes(backend: Pick<Platform, 'routes' | 'fetch' | 'levers'>) {
  const routes = backend
    .routes()
    .filter(({ path, to }) => isConsolePath(path) || (typeof to === 'object' && 'codes' in to))
    .map(({ method, path, to }): Route => ({ method, path, rule: to as WriteRule }))

  const as = (login?: Login, headers = {}) => {
    const token = login && backend.levers.signIn(login).token
    return async (method: string, path: string, body?: unknown) => {
      const answer = await backend.fetch(
        new Request(`http://localhost${path}`, {
          method,
          headers: { ...(token && { authorization: `Bearer ${token}` }), ...headers },
          body: method === 'GET' ? undefined : JSON.stringify(body),
        }),
      )
      return { status: answer.status, text: () => textOf(answer) }
    }
  }
  return { routes, as }
}

async function textOf(answer: Response) {
  if (!answer.headers.get('content-type')?.includes('spreadsheet')) return answer.text()
  return JSON.stringify(await readWorkbook(new Uint8Array(await answer.arrayBuffer())))
}

/** The same handler answers under "/admin". */
export const hasTwin = (routes: Route[], { method, path }: Route) =>
  path.startsWith('/api/v1/branch') &&
  routes.some((one) => one.method === method && one.path === path.replace('/branch', '/admin'))

export const shortName = ({ path }: Route) =>
  path.replace(/^\/api\/v1(\/(admin|branch|hospital)(?=\/))?/, '')

/** The names that handlers read of a body. */
const FIELDS = readdirSync(__dirname, { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!\.test)\.ts$/.test(file))
  .flatMap((file) => readFileSync(join(__dirname, file), 'utf8').match(/(?<=\bbody\.)\w+/g) ?? [])

export const everyField = (value: unknown) =>
  Object.fromEntries(FIELDS.map((name) => [name, value]))
