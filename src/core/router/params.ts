import type { Path } from './route-table'

// Checks of what a link or the backend hands over. What has another type counts as absent.

export const asText = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : undefined

export function asNumber(value: unknown) {
  const text = asText(value)?.trim()
  return text && Number.isFinite(Number(text)) ? Number(text) : undefined
}

/** Reads the number of a record: digits only. */
export const asId = (value: unknown) =>
  /^[1-9]\d{0,14}$/.test(asText(value) ?? '') ? Number(value) : undefined

/** Reads the numbers of records, from a list or from "1,2,3". */
export const asIds = (value: unknown) =>
  (Array.isArray(value) ? value : (asText(value)?.split(',') ?? [])).flatMap(
    (piece) => asId(asText(piece)?.trim()) ?? [],
  )

export const asFlag = (value: unknown) =>
  value === true || value === 1 || value === '1' || value === 'true'

export const asOneOf =
  <const Choice extends string>(...choices: Choice[]) =>
  (value: unknown) =>
    choices.find((choice) => choice === value)

/**
 * Reads a path of the app: one leading "/" and nothing that a browser would read as another host.
 */
export const asPath = (value: unknown) =>
  typeof value === 'string' && /^\/(?!\/)[^\\\t\n\r]*$/.test(value) ? (value as Path) : undefined
