import { queryOptions } from '@tanstack/react-query'
import type { Versioned } from '@/core/api/api'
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

/**
 * A channel as it is edited. Its fields stand beside the switch, one by one: a colleague's correction
 * of another field is then kept.
 */
export type WorkingCopy = Versioned<{
  enabled: boolean
  [field: string]: string | boolean | undefined
}>

export const saveChannel = (channel: string, { version, enabled, ...config }: WorkingCopy) =>
  write(path`${CHANNELS}/${channel}`, { method: 'PUT', body: { enabled, config }, version })
