import { queryOptions } from '@tanstack/react-query'
import { readListed } from '@/core/api/request'
import { safeRender } from '@/core/format/format'
import { safeArray } from '@/core/format/safe'

export interface SupportPhoneLine {
  id: number | string
  phone: string
  label: string
}

/** The hotlines of a city and of headquarters. */
export interface SupportPhoneList {
  city: SupportPhoneLine[]
  hq: SupportPhoneLine[]
}

type Item = Partial<SupportPhoneLine> | null
type Answer = Partial<Record<'city' | 'hq' | 'list' | 'rows' | 'data', Item[]>>

export const supportPhones = (cityId?: number | null) =>
  queryOptions({
    queryKey: ['support-phones', cityId || undefined],
    queryFn: async () =>
      normalizePhones(
        await readListed<Answer>('/api/v1/support/phones', { query: { cityId: cityId || null } }),
      ),
  })

/**
 * Gives the phones their usual shape. An answer that knows no groups lists the lines of
 * headquarters.
 */
function normalizePhones(answer: Answer): SupportPhoneList {
  const { city, hq, list, rows, data } = answer
  if ('city' in answer || 'hq' in answer) return { city: toItems(city), hq: toItems(hq) }
  return { city: [], hq: toItems([list, rows, data].find(Array.isArray)) }
}

const toItems = (items?: Item[]) =>
  safeArray(items)
    .map((item, at) => ({
      id: item?.id ?? at,
      phone: safeRender(item?.phone).trim(),
      label: safeRender(item?.label).trim(),
    }))
    .filter(({ phone }) => phone)
