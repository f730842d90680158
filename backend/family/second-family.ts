import { accounts } from '../core/auth'
import type { Area } from '../core/platform'
import { serviceAddresses } from './addresses'
import { elders } from './elders'
import { sampleAddresses } from './sample-addresses'
import { sampleElders } from './sample-elders'

/** A family that lives in 重庆, and whose mother the staff of 成都 must not find. */
export const secondFamily: Area = {
  name: 'second-family',
  seedsAfter: ['family-elders', 'service-addresses'],
  seed(db) {
    const { id: accountId } = db(accounts).insert({
      role: 'family',
      phone: '13800000051',
      profile: { nickname: '小唐', realName: '唐文杰', idVerified: true },
    })
    db(serviceAddresses).insert({
      ...sampleAddresses[1]!,
      accountId,
      contact_name: '何素珍',
      contact_phone: '13900005555',
      detail: '建新东苑6栋3-2',
    })
    db(elders).insert({
      ...sampleElders[1]!,
      accountId,
      name: '何素珍',
      age: 86,
      address: '重庆市江北区建新东苑6栋3-2',
      id_card_no: null,
      medical_history: '糖尿病、髋部骨折',
      care_level: '失能',
      mobility: '卧床',
      disability_level: 3,
      assessment_date: '2025-02-10',
      assessment_expiry: '2026-02-09',
      created_at: '2025-01-20T14:05:00+08:00',
    })
  },
}
