import { localStore } from '@/core/storage/local-store'
import type { CurrentCity, CurrentCityState } from './current-city'

type Store = Omit<CurrentCityState, 'city' | 'loading'> & {
  detected: CurrentCity | null
  /** The user's choice of this run. It stands before whatever is detected. */
  manual: CurrentCity | null
}

const CITY_KEY = 'qhlj_current_city_v1'
const AUTO_KEY = 'qhlj_auto_suggest_v1'

const NOTHING_KNOWN = {
  detected: null,
  manual: null,
  status: 'locating',
  dialogMode: null,
  detectedName: null,
  failReason: null,
  realCityUnauthorized: false,
} as const

export let store: Store = { ...NOTHING_KNOWN, autoSuggest: true }
/** The store as screens see it. */
export let shown = view(store)
const listeners = new Set<() => void>()

export function change(changes: Partial<Store>) {
  store = { ...store, ...changes }
  shown = view(store)
  for (const listener of [...listeners]) listener()
}

function view({ detected, manual, ...rest }: Store): CurrentCityState {
  if (!manual) return { ...rest, city: detected, loading: rest.status === 'locating' }
  return { ...rest, city: manual, status: 'ok', loading: false, dialogMode: null, failReason: null }
}

/**
 * Calls `listener` after each change. `onFirst` runs when somebody begins to listen, and what it
 * gives when nobody does any more.
 */
export function listen(listener: () => void, onFirst: () => () => void) {
  if (listeners.size === 0) onNone = onFirst()
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
    if (listeners.size === 0) onNone()
  }
}
let onNone = () => {}

/** What the store tells of a city's service. */
export const serviceIn = (city: CurrentCity, isOpened: boolean) => ({
  realCityUnauthorized: !isOpened,
  detectedName: isOpened ? null : city.city_name,
})

let cityRestored: Promise<void> | null = null
let autoSuggestRestored: Promise<void> | null = null
let isSameUser = true

/** Makes the last user's choice a guess like any other, for the next one. */
export function forgetUser() {
  isSameUser = false
  cityRestored = null
  change(NOTHING_KNOWN)
}

export function restoreCity() {
  cityRestored ??= localStore
    .get(CITY_KEY)
    .then((text) => {
      const saved: CurrentCity | null = text ? JSON.parse(text) : null
      if (!saved?.city_name || store.detected || store.manual) return
      const city = { ...saved, manual: saved.manual && isSameUser }
      change({ detected: city, status: 'ok', ...serviceIn(city, city.supported !== false) })
    })
    .catch(() => {})
  return cityRestored
}

/**
 * Saves a city for the next start. One that cannot be saved is not restored there: no more than
 * that.
 */
export const saveCity = (city: CurrentCity) =>
  localStore.set(CITY_KEY, JSON.stringify(city)).catch(() => {})

export const removeSavedCity = () => localStore.remove(CITY_KEY).catch(() => {})

export function restoreAutoSuggest() {
  autoSuggestRestored ??= localStore
    .get(AUTO_KEY)
    .then((text) => {
      if (text === '0') change({ autoSuggest: false })
    })
    .catch(() => {})
  return autoSuggestRestored
}

export const saveAutoSuggest = (on: boolean) =>
  localStore.set(AUTO_KEY, on ? '1' : '0').catch(() => {})
