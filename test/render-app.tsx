import { type BackendOptions, createBackend } from '@backend/backend'
import { renderRouter } from 'expo-router/testing-library'
import type { ReactTestInstance } from 'react-test-renderer'
import { setAuthToken } from '@/core/api/api'
import { dismissActiveDialog } from '@/core/dialogs/dialog-bus'
import { type Role, writeAuth } from '@/core/logins/saved-logins'
import { queryClient } from '@/core/query/query-client'
import { runOn } from './computer'
import { watchTexts } from './loose-texts'

type Backend = ReturnType<typeof createBackend>

type Options = BackendOptions & {
  /** The account whose login the phone has saved; nobody's without it. */
  login?: { role: Role; phone: string }
  /** The user names of the saved console logins; the last one is in use. */
  accounts?: string[]
  device?: 'phone' | 'computer'
  /** The backend of an earlier rendering: somebody else looks at the same records. */
  backend?: Backend
  /** Does what has happened before the app starts. */
  before?: (backend: Backend) => void
}

/**
 * Lets elements print as their type. A check that fails prints what it met, and an element holds the
 * whole app: a wait for one to go would spend a minute on texts that nobody reads.
 */
const printShortly = (element: ReactTestInstance) =>
  Object.assign(Object.getPrototypeOf(element), {
    toJSON(this: ReactTestInstance) {
      return `<${typeof this.type === 'string' ? this.type : this.type.name}>`
    },
  })

/** Opens the whole app on a path, against a backend in this process. */
export async function renderApp(
  path: string,
  { login, accounts = [], device = 'phone', before, backend: running, ...options }: Options = {},
) {
  // A new run of the app has none of the last test's dialog, answers and token.
  dismissActiveDialog()
  queryClient.clear()
  setAuthToken(null)
  runOn(device)
  const backend = running ?? createBackend({ levers: true, ...options })
  globalThis.fetch = (input, init) => backend.fetch(new Request(input, init))
  if (login) await writeAuth(login.role, backend.levers.signIn(login))
  for (const username of accounts) await writeAuth('admin', backend.levers.signIn({ username }))
  before?.(backend)
  const view = renderRouter('./src/app', { initialUrl: path })
  printShortly(view.UNSAFE_root)
  if (device === 'phone') watchTexts(view.toJSON)
  return backend
}

/**
 * Opens a console on a computer, as a sample account: `renderConsole('/branch/orders', 'chengdu')`.
 */
export const renderConsole = (path: string, as: string | null = 'hq', options: Options = {}) =>
  renderApp(path, { device: 'computer', accounts: as ? [as] : [], ...options })
