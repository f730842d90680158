import type { CaregiverMe } from '@/caregiver/work/caregiver-me'
import type { Account } from '../core/auth'
import type { Db } from '../core/store'
import { ownWordsOf } from '../family/own-words'
import { signedAddress } from '../files/stored-files'
import { unreadCountOf } from '../notices/notices'
import { serviceOrders } from '../orders/order-record'
import { scoreOf } from './behavior-score'
import { ratingOf } from './received-reviews'

type Asked = Parameters<typeof signedAddress>[0] & { db: Db; caller: Account }

/** The part of her record that decides nothing: how she presents herself, and her figures. */
export function profileFacts({ db, caller, ...asked }: Asked) {
  const { gender, signature } = ownWordsOf(db, caller)
  const { behavior_score, current_level } = scoreOf(db, caller.id)
  return {
    phone: caller.phone,
    avatarUrl: caller.avatarKey && signedAddress(asked, caller.avatarKey),
    gender,
    signature,
    rating: ratingOf(db, caller.id),
    behavior_score,
    current_level,
    service_count: db(serviceOrders).count({ caregiver_id: caller.id, status: 'completed' }),
    unreadCount: unreadCountOf(db, caller.id),
  } satisfies Partial<CaregiverMe>
}
