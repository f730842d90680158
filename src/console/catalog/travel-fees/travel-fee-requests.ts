import { queryOptions } from '@tanstack/react-query'
import { readList, write } from '@/core/api/request'
import type { TravelFeeConfig, TravelPoints } from './travel-fee-types'

const CONFIGS = '/api/v1/admin/travel-fee-configs'

export const travelFeeConfigs = queryOptions({
  queryKey: ['console', 'travel-fee-configs'],
  queryFn: () => readList<TravelFeeConfig>(CONFIGS, { at: 'configs' }),
})

export const saveTravelFees = (body: TravelPoints & { cityId: number }) =>
  write(CONFIGS, { method: 'PUT', body })
