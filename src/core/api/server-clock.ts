/**
 * The difference from which the backend's clock counts. An answer tells whole seconds and takes a
 * while: below this the device's clock is the better one.
 */
const NOTICEABLE_MS = 10_000

let lead = 0

/** Sets the clock by the "Date" of an answer. */
export function noteServerTime(date: string | null) {
  const ahead = Date.parse(date ?? '') - Date.now()
  if (!Number.isNaN(ahead)) lead = Math.abs(ahead) < NOTICEABLE_MS ? 0 : ahead
}

/** The time in ms by the backend's clock, for whatever is measured against its times. */
export const serverNow = () => Date.now() + lead
