import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import type { PayChannel } from './pay-channel'

const CHANNELS = '/api/v1/admin/pay-channels'

/**
 * The channels for the editor. Nothing reads them again by itself: people fetch their keys from
 * another tab, and what they have typed has to be there still.
 */
export const channelsToEdit = queryOptions({
  queryKey: ['pay-channels-to-edit'],
  queryFn: () => readList<PayChannel>(CHANNELS),
  refetchOnWindowFocus: false,
  refetchOnReconnect: false,
  gcTime: 0,
})

export type WorkingCopy = { enabled: boolean; config: Record<string, string> }

export const saveChannel = (channel: string, body: WorkingCopy) =>
  write(path`${CHANNELS}/${channel}`, { method: 'PUT', body })
