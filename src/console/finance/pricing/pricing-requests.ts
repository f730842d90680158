import { queryOptions } from '@tanstack/react-query'
import type { Versioned } from '@/core/api/api'
import { path, read, write } from '@/core/api/request'
import type { CityRatesAnswer, PricingConfig, PricingOptions, TypeRates } from './pricing-types'

const CITY_RATES = '/api/v1/admin/city-platform-rates'
const PRICING = '/api/v1/admin/config/pricing'

export const pricingOptions = queryOptions({
  queryKey: ['console', 'pricing-options'],
  queryFn: async (): Promise<PricingOptions> => {
    const lists = await read<Partial<PricingOptions>>('/api/v1/admin/pricing-options')
    return {
      categories: lists.categories ?? [],
      districts: lists.districts ?? [],
      cities: lists.cities ?? [],
    }
  },
})

export const pricingConfig = queryOptions({
  queryKey: ['console', 'pricing-config'],
  queryFn: () => read<Versioned<Partial<PricingConfig>>>(PRICING),
})

export const savePricingConfig = (body: PricingConfig, version?: string) =>
  write(PRICING, { method: 'PUT', body, version })

const readCityRates = () => read<CityRatesAnswer>(CITY_RATES)

export const cityPlatformRates = queryOptions({
  queryKey: ['console', 'city-platform-rates'],
  queryFn: readCityRates,
})

/** The cities alone, for the form of one. */
export const ratedCities = queryOptions({
  queryKey: [...cityPlatformRates.queryKey, 'cities'],
  async queryFn() {
    const { cities = [] } = await readCityRates()
    return cities.map((city) => ({ ...city, id: city.region_id }))
  },
})

/** A `rate` of null lets the city follow the global one again. */
export type RatesBody = { rate?: number | null; regionRates?: TypeRates | null }

export const saveCityRates = (regionId: number, body: RatesBody, version?: string) =>
  write(path`${CITY_RATES}/${regionId}`, { method: 'PUT', body, version })
