import { timeText } from '@/console/kit'
import type { CityOption, Phone } from './phone-types'

export const LABEL_LENGTH = 20
export const NEW_PHONE: Phone = { phone: '', label: '' }

export const isActive = ({ status }: CityOption) => (status ?? 'active') === 'active'

export const hasBlankPhone = (phones: Phone[]) => phones.some(({ phone }) => !phone.trim())

export const trimmedPhones = (phones: Phone[], labelLength?: number) =>
  phones.map(({ phone, label }) => ({
    phone: phone.trim(),
    label: label.trim().slice(0, labelLength),
  }))

export const fmtTime = (time?: string) => timeText(time, '—')

export type ImportLine = Phone & { city: string }

/** The lines of a pasted text without its headers, or the first one that cannot be read. */
export function parseImport(text: string): { lines: ImportLine[] } | { malformed: string } {
  const lines: ImportLine[] = []
  for (const line of text.split('\n').map((raw) => raw.trim())) {
    if (!line || /^(城市名|city)/i.test(line)) continue
    const [city, phone, label = ''] = line.split(/[,，]/).map((field) => field.trim())
    if (!city || !phone) return { malformed: line }
    lines.push({ city, phone, label })
  }
  return { lines }
}

const bare = (name: string) => name.replace(/市$/, '')

/** The city that a line names. An equal name comes first: 马鞍山 must not overwrite the list of 鞍山. */
export function matchCity(cities: CityOption[], name: string) {
  // "市" alone is contained in every full name.
  if (!bare(name)) return undefined
  return (
    cities.find(({ cityName }) => bare(cityName) === bare(name)) ??
    cities.find(({ cityName }) => cityName.includes(name) || name.includes(cityName))
  )
}
