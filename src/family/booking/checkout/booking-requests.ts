import { api, filled } from '@/core/api/api'
import type { CatalogQuote, QuoteRequest } from '@/domain/catalog/catalog-quote'
import { placeOrder } from '../place-order'
import type { ServiceOrderRequest } from './order-request'
import type { TravelFees } from './travel-mode'

export type CatalogCategory = { id: number; name: string }

export const catalogCategories = {
  queryKey: ['catalog', 'categories'],
  queryFn: async () => filled(await api<CatalogCategory[]>('/api/v1/catalog/categories')),
}

export const tradeRules = {
  queryKey: ['catalog', 'trade-rules'],
  queryFn: async () =>
    filled(await api<{ minOrderAmount?: number }>('/api/v1/catalog/trade-rules')),
}

/** Which city serves an area. */
export const serviceAreas = {
  queryKey: ['catalog', 'areas'],
  queryFn: async () =>
    filled(await api<{ id: number; city_id: number }[]>('/api/v1/catalog/areas')),
}

export const travelSwitch = {
  queryKey: ['travel-fee-switch'],
  queryFn: async () => {
    const path = '/api/v1/meta/travel-fee-enabled'
    return (await api<{ travel_fee_enabled?: boolean } | null>(path))?.travel_fee_enabled !== false
  },
}

export const travelFees = (addressId: number | null) => ({
  queryKey: ['travel-fees', addressId],
  queryFn: async () =>
    filled(await api<TravelFees>(`/api/v1/family/travel-fees?addressId=${Number(addressId)}`)),
})

export async function fetchQuote(body: QuoteRequest): Promise<CatalogQuote> {
  const quote = await api<CatalogQuote>('/api/v1/catalog/quote', { method: 'POST', body })
  if (typeof quote?.totalAmount !== 'number') throw new Error('The answer is no quote')
  return quote
}

export const placeCareOrder = (body: ServiceOrderRequest) => placeOrder('/api/v1/orders', body)
