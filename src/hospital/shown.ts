import { fmtDateTime, momentOf } from '@/core/format/format'
import type { StatusEntry } from '@/core/status/status'

/** "YYYY-MM-DD HH:mm", and "-" for what is missing or no time. */
export const timeOf = (text: string | null | undefined) =>
  text && !Number.isNaN(momentOf(text)) ? fmtDateTime(text) : '-'

export const dayOf = (text: string | null | undefined) => timeOf(text).slice(0, 10)

/** What a table says of a code; a code that it lacks shows as it comes. */
export const entryFor = <Entry extends string | StatusEntry>(
  table: Record<string, Entry>,
  code: string,
) => (Object.hasOwn(table, code) ? table[code]! : code)
