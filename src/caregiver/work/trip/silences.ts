import { serverNow } from '@/core/api/server-clock'
import { inChina } from '@/core/format/china-time'

/** A part of the service that was not recorded, in ms by this device's clock. */
interface Silence {
  from: number
  to: number
}

export interface Heard {
  /** When the service was last known to be recorded. Missing where nothing has to be. */
  at?: number
  silences: Silence[]
}

/** Shorter ones matter to nobody: a call that is declined, a restart. */
const SHORT_MS = 60_000

/** Notes that the service is recorded at `now`. */
export function hear({ at, silences }: Heard, now: number): Heard {
  const from = at ?? now
  return { at: now, silences: now - from > SHORT_MS ? [...silences, { from, to: now }] : silences }
}

/** Writes them as "10:42–10:58、11:20–11:31" in China, by the backend's clock. */
export function silenceText(silences: Silence[]) {
  const ahead = serverNow() - Date.now()
  const clock = (ms: number) => inChina(ms + ahead).format('HH:mm')
  return silences.map(({ from, to }) => `${clock(from)}–${clock(to)}`).join('、')
}
