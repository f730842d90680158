/** The backend's time in ms. It can be set, and goes on from there. */
export function createClock(source: () => number = Date.now) {
  let ahead = 0
  return {
    now: () => source() + ahead,
    set(time: number) {
      ahead = time - source()
    },
    reset() {
      ahead = 0
    },
  }
}

/** A time as answers carry it: China's local time, whose first 10 characters are the date there. */
export const localTime = (time: number) =>
  `${new Date(time + 8 * 3_600_000).toISOString().slice(0, 19)}+08:00`
