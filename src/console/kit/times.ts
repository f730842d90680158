/** A time of the backend to the second, as logs show it: "2026-06-01 09:30:15". */
export const fmtSeconds = (time?: string | null) => (time ?? '').slice(0, 19).replace('T', ' ')
