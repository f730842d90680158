import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import type { PayChannel } from './pay-channel'

/**
 * The channels for the editor. Nothing reads them again by itself: people fetch their keys from
 * another tab, and what they have typed has to be there still.
 */
export const channelsToEdit = queryOptions({
  queryKey: ['pay-channels-to-edit'],
  queryFn: () => readList<PayChannel>('/api/v1/admin/pay-channels'),
  refetchOnWindowFocus: false,
  refetchOnReconnect: false,
  gcTime: 0,
})

export type WorkingCopy = { enabled: boolean; config: Record<string, string> }

export const saveChannel = (channel: string, body: WorkingCopy) =>
  write(path`/api/v1/admin/pay-channels/${channel}`, { method: 'PUT', body })
