import { queryOptions } from '@tanstack/react-query'
import type { CityPaySummary, PayChannel } from '@/console/payments/channels/pay-channel'
import { read, readList, write } from '@/core/api/request'
import { queryClient } from '@/core/query/query-client'

export type PlatformConfig = { name: string; logo: string; serviceHours: string }

const PLATFORM = '/api/v1/admin/config/platform'

export const platformConfig = queryOptions({
  queryKey: ['console', 'platform-config'],
  queryFn: () => read<Partial<PlatformConfig>>(PLATFORM),
})

export async function savePlatformConfig(body: PlatformConfig) {
  await write(PLATFORM, { method: 'PUT', body })
  queryClient.setQueryData(platformConfig.queryKey, body)
}

export const channelOverview = queryOptions({
  queryKey: ['console', 'pay-channel-overview'],
  queryFn: () => readList<PayChannel>('/api/v1/admin/pay-channels'),
})

export const cityPaySummary = queryOptions({
  queryKey: ['console', 'city-pay-summary'],
  queryFn: () => readList<CityPaySummary>('/api/v1/admin/pay-channels/city-summary'),
})
