import { readList } from '@/core/api/request'
import { safeNumber } from '@/core/format/safe'

/** A city that is opened for service. */
export type OpenedCity = { id: number; name: string }

let cities: OpenedCity[] | null = null
let reading: Promise<OpenedCity[]> | null = null

/** The opened cities, read once in a run. Fails when the list cannot be read. */
export async function openedCities({ reload = false } = {}): Promise<OpenedCity[]> {
  if (cities && !reload) return cities
  reading ??= readCities().finally(() => {
    reading = null
  })
  return reading
}

async function readCities() {
  const answer = await readList<{ id?: unknown; name?: string | null }>('/api/v1/auth/cities')
  cities = answer
    .map(({ id, name }) => ({ id: safeNumber(id, Number.NaN), name: name ?? '' }))
    .filter(({ id }) => Number.isFinite(id))
  return cities
}
