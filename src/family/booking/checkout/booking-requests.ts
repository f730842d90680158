import { api } from '@/core/api/api'
import type { CatalogQuote, QuoteRequest } from '@/family/catalog/catalog-quote'
import type { ServiceOrder } from '@/family/orders/service-order'
import type { ServiceOrderRequest } from './order-request'
import type { TravelFees } from './travel-mode'

export type CatalogCategory = { id: number; name: string }

/** Something else than JSON, such as a public network's login page, is no answer. */
function checked<Answer extends object>(answer: Answer | null): Answer {
  if (!answer || 'error' in answer) throw new Error('Not the expected answer')
  return answer
}

export const catalogCategories = {
  queryKey: ['catalog', 'categories'],
  queryFn: async () => checked(await api<CatalogCategory[]>('/api/v1/catalog/categories')),
}

export const tradeRules = {
  queryKey: ['catalog', 'trade-rules'],
  queryFn: async () =>
    checked(await api<{ minOrderAmount?: number }>('/api/v1/catalog/trade-rules')),
}

/** Which city serves an area. */
export const serviceAreas = {
  queryKey: ['catalog', 'areas'],
  queryFn: async () =>
    checked(await api<{ id: number; city_id: number }[]>('/api/v1/catalog/areas')),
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
    checked(await api<TravelFees>(`/api/v1/family/travel-fees?addressId=${Number(addressId)}`)),
})

export async function fetchQuote(body: QuoteRequest): Promise<CatalogQuote> {
  const quote = await api<CatalogQuote>('/api/v1/catalog/quote', { method: 'POST', body })
  if (typeof quote?.totalAmount !== 'number') throw new Error('The answer is no quote')
  return quote
}

/** Sent once: the family decides whether to try again. */
export async function placeCareOrder(body: ServiceOrderRequest): Promise<ServiceOrder> {
  const order = await api<ServiceOrder>('/api/v1/orders', { method: 'POST', body, noRetry: true })
  if (!(Number(order?.id) > 0)) throw new Error('The answer is no order')
  return order
}
