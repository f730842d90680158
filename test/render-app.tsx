import { renderRouter } from 'expo-router/testing-library'
import { type BackendOptions, createBackend } from '@backend/backend'

/** The whole app on a path, against a backend in this process. */
export function renderApp(path: string, options: BackendOptions = {}) {
  const backend = createBackend({ levers: true, ...options })
  globalThis.fetch = (input, init) => backend.fetch(new Request(input, init))
  return { backend, ...renderRouter('./src/app', { initialUrl: path }) }
}
