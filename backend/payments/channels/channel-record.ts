import type { ChannelCode } from '@/console/payments/channels/pay-channel'
import type { OfflineAccount } from '@/domain/orders/payment'
import { type Owner, ownerIn } from '../../core/orgs'
import type { Area } from '../../core/platform'
import { collection, type Db, type Row } from '../../core/store'

/** A channel as headquarters or whoever ran a city then has saved it: families' money goes there. */
export interface ChannelRecord extends Row, Owner {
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
  db(payChannels).find({ channel, ...ownerIn(db, cityId) })

/** Older data names the city alone: a channel is that of whoever ran it at the last save. */
export const channelOwners: Area = {
  name: 'channel-owners',
  seedsAfter: ['organisation', 'pay-channels'],
  seed(db) {
    for (const { id, city_id, updatedAt } of db(payChannels).list({ operator_id: undefined })) {
      db(payChannels).update(id, ownerIn(db, city_id, updatedAt?.slice(0, 10)))
    }
  },
}

/** The city on whose statement its families' transfers stand; headquarters' when there is none. */
export const cityOfAccount = (db: Db, cityId?: number) => savedChannel(db, 'bank', cityId)?.city_id

/** Where a city's families can transfer money: to its own account, else to headquarters'. */
export function offlineAccountOf(db: Db, cityId?: number): OfflineAccount | undefined {
  const { enabled, values } = savedChannel(db, 'bank', cityId) ?? savedChannel(db, 'bank') ?? {}
  const { accountName, bankName, accountNo } = values ?? {}
  if (!enabled || !accountName || !bankName || !accountNo) return undefined
  return { accountName, bankName, accountNo }
}

/** What holds for a city's payments: its own channel, or headquarters' until it has saved one. */
export function channelInForce(db: Db, channel: ChannelCode, cityId?: number) {
  const { enabled = false, sandbox = true } =
    savedChannel(db, channel, cityId) ?? savedChannel(db, channel) ?? {}
  return { enabled, sandbox }
}
