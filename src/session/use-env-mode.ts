import { useEffect, useState } from 'react'
import { read } from '@/core/api/request'
import { localStore } from '@/core/storage/local-store'

const KEY = 'qinghe_env_mode'

let known: string | null = null

/**
 * Gives the backend's environment as it names itself, "prod" in production. "test" until it is
 * known.
 */
export const useEnvMode = (): string => useKnownEnvMode() ?? 'test'

/**
 * Gives the backend's environment, null until it is known, for whoever must not take an unknown
 * backend for a test system.
 */
export function useKnownEnvMode(): string | null {
  const [mode, setMode] = useState(known)

  useEffect(() => {
    const learn = (name: string) => {
      known = name
      setMode(name)
    }
    recall(learn).catch(() => {})
    ask(learn).catch(() => {})
  }, [])

  return mode
}

async function recall(learn: (name: string) => void) {
  const saved = await localStore.get(KEY)
  if (saved) learn(saved)
}

async function ask(learn: (name: string) => void) {
  // A failure changes nothing: an error page must not turn production into a test system.
  const { env } = await read<{ env?: unknown }>('/api/v1/meta/env', {
    authToken: null,
    noRetry: true,
    skipRegionParam: true,
  })
  const name = typeof env === 'string' ? env : 'test'
  learn(name)
  await localStore.set(KEY, name)
}
