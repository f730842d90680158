import dayjs from 'dayjs'
import customParseFormat from 'dayjs/plugin/customParseFormat'
import { inChina } from '../format/china-time'

dayjs.extend(customParseFormat)

export type DateMode = 'date' | 'time' | 'datetime'

const DATES = ['', ' HH:mm', ' HH:mm:ss', 'THH:mm', 'THH:mm:ss', 'THH:mm:ss.SSS'].map(
  (time) => `YYYY-MM-DD${time}`,
)
const HAS_ZONE = /T.*(Z|[+-]\d\d:?\d\d)$/

/** Reads a date. Texts without a zone are local time; what is no date gives nothing. */
export function readDate(value: string | null | undefined, mode: DateMode): Date | undefined {
  if (!value) return undefined
  const readings = [
    HAS_ZONE.test(value) ? inChina(dayjs(value).valueOf()) : dayjs(value, DATES, true),
    ...(mode === 'time'
      ? [dayjs(`1970-01-01 ${value}`, ['YYYY-MM-DD HH:mm', 'YYYY-MM-DD HH:mm:ss'], true)]
      : []),
  ]
  return readings.find((reading) => reading.isValid())?.toDate()
}

export function writeDate(date: Date, mode: DateMode, displayFormat?: string) {
  return dayjs(date).format(displayFormat ?? (mode === 'time' ? 'HH:mm' : 'YYYY-MM-DD'))
}
