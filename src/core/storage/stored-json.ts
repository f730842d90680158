import { localStore } from './local-store'

/** What the store could not take, until the app is closed. */
const unsaved = new Map<string, string>()

/**
 * Stores work in progress, which must go on when the device's store is full or damaged. Never
 * fails.
 */
export const storedJson = {
  async get(key: string): Promise<unknown> {
    try {
      return JSON.parse(unsaved.get(key) ?? (await localStore.get(key)) ?? 'null')
    } catch {
      return null
    }
  },
  async set(key: string, value: unknown) {
    const text = JSON.stringify(value)
    try {
      await localStore.set(key, text)
      unsaved.delete(key)
    } catch {
      unsaved.set(key, text)
    }
  },
  async remove(key: string) {
    unsaved.delete(key)
    await localStore.remove(key).catch(() => {})
  },
}
