import { pick } from '../core/pick'
import type { Db } from '../core/store'
import { certificates } from './qualify/certificates'
import { caregiverRecords } from './record'

/** Where she has worked: her city's books go on counting what she has earned there. */
const KEPT = ['id', 'regionCode', 'areaId'] as const

/** Takes away the papers by which a caregiver who has deleted her account proved who she is. */
export function forgetPapersOf(db: Db, accountId: number) {
  const record = db(caregiverRecords).get(accountId)
  if (record) db(caregiverRecords).put(pick(record, KEPT))
  for (const { id } of db(certificates).list({ accountId })) db(certificates).remove(id)
}
