import { queryOptions } from '@tanstack/react-query'
import { failureText, type Versioned } from '@/core/api/api'
import { readList, readListed, write } from '@/core/api/request'
import { safeRender } from '@/core/format/format'
import { type ImportLine, matchCity } from './phone-rules'
import type {
  CityOption,
  CityPhoneSummary,
  PhoneForm,
  PhoneScope,
  SupportPhoneEntry,
  SupportPhoneList,
} from './phone-types'

const PHONES = '/api/v1/admin/support-phones'

export const cityOptions = queryOptions({
  queryKey: ['console', 'city-options'],
  queryFn: () => readList<CityOption>('/api/v1/admin/city-options'),
})

/** The organisations of level "city", whose ids are the cities'. */
export const cityOrgs = queryOptions({
  queryKey: ['console', 'city-orgs'],
  async queryFn() {
    const orgs = await readList<{ id: number; name: string; level: string }>('/api/v1/admin/orgs')
    return orgs.filter(({ level }) => level === 'city')
  },
})

async function readPhones(query: PhoneScope) {
  type Answer = Versioned<{ list?: Partial<SupportPhoneEntry>[] }>
  const { list: entries = [], version } = await readListed<Answer>(PHONES, { query })
  return {
    version,
    phones: entries.map(({ phone, label }) => ({
      phone: safeRender(phone),
      label: safeRender(label),
    })),
    updatedAt: entries[0]?.updated_at,
  }
}

export const phoneList = (scope: PhoneScope) =>
  queryOptions({
    queryKey: ['console', 'support-phones', scope],
    async queryFn(): Promise<PhoneForm> {
      const { phones, version } = await readPhones(scope)
      return { phones, version }
    },
    // A list is saved whole: an editor must not begin with one from an earlier visit.
    gcTime: 0,
  })

/** All cities' lists. One city's failure leaves the others standing, and is told beside them. */
export const phoneOverview = (cities: CityOption[]) =>
  queryOptions({
    queryKey: ['console', 'support-phone-overview', cities],
    queryFn: () =>
      Promise.all(
        cities.map(async (city): Promise<CityPhoneSummary> => {
          const list = await readPhones({ scope: 'city', cityId: city.cityId }).catch(() => ({}))
          return { ...city, id: city.cityId, ...list }
        }),
      ),
  })

export const savePhones = (body: SupportPhoneList, version?: string) =>
  write(PHONES, { method: 'PUT', body, version })

/** Saves one list for each city, in the order of the lines. A refused city stops no other. */
export async function importPhones(cities: CityOption[], lines: ImportLine[]) {
  const matched = lines.map((line) => ({ ...line, cityId: matchCity(cities, line.city)?.cityId }))
  const refusals = new Map<number | undefined, string>([[undefined, '城市未找到']])
  const cityIds: number[] = []
  for (const cityId of new Set(matched.flatMap((line) => line.cityId ?? []))) {
    const phones = matched
      .filter((line) => line.cityId === cityId)
      .map(({ phone, label }) => ({ phone, label }))
    await savePhones({ scope: 'city', cityId, phones }).then(
      () => cityIds.push(cityId),
      (error) => refusals.set(cityId, failureText(error, '保存失败')),
    )
  }
  const failures = matched
    .filter(({ cityId }) => refusals.has(cityId))
    .map(({ city, cityId }) => `${city}：${refusals.get(cityId)}`)
  return { cityIds, count: lines.length - failures.length, failures }
}
