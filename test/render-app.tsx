import { type BackendOptions, createBackend } from '@backend/backend'
import { renderRouter } from 'expo-router/testing-library'
import { type Role, writeAuth } from '@/core/logins/saved-logins'

type Backend = ReturnType<typeof createBackend>

type Options = BackendOptions & {
  /** The account whose login the phone has saved; nobody's without it. */
  login?: { role: Role; phone: string }
  /** What has happened before the app starts. */
  before?: (backend: Backend) => void
}

/** The whole app on a path, against a backend in this process. */
export async function renderApp(path: string, { login, before, ...options }: Options = {}) {
  const backend = createBackend({ levers: true, ...options })
  globalThis.fetch = (input, init) => backend.fetch(new Request(input, init))
  if (login) await writeAuth(login.role, backend.levers.signIn(login))
  before?.(backend)
  renderRouter('./src/app', { initialUrl: path })
  return backend
}
