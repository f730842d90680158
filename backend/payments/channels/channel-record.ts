import type { ChannelCode } from '@/console/payments/channels/pay-channel'
import { collection, type Db, type Row } from '../../core/store'

/** A channel as headquarters or a city has saved it. */
export interface ChannelRecord extends Row {
  /** Without one it is headquarters'. */
  city_id?: number
  channel: ChannelCode
  enabled: boolean
  sandbox: boolean
  /** The sensitive ones are locked by `secrets`. */
  values: Record<string, string | undefined>
  updatedByName?: string
  updatedAt?: string
}

export const payChannels = collection<ChannelRecord>('pay_channels')

export const savedChannel = (db: Db, channel: ChannelCode, cityId?: number) =>
  db(payChannels).find({ channel }, ({ city_id }) => city_id === cityId)

/** What holds for a city's payments: its own channel, or headquarters' until it has saved one. */
export function channelInForce(db: Db, channel: ChannelCode, cityId?: number) {
  const { enabled = false, sandbox = true } =
    savedChannel(db, channel, cityId) ?? savedChannel(db, channel) ?? {}
  return { enabled, sandbox }
}
