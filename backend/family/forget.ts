import type { Db } from '../core/store'
import { shippingAddresses } from '../mall/shipping-addresses'
import { serviceAddresses } from './addresses'
import { profiles } from './business-profiles'
import { elders } from './elders'
import { ownWords } from './own-words'

const NOBODY = {
  name: '已注销',
  address: '',
  id_card_no: null,
  id_card_front_key: null,
  id_card_back_key: null,
  emergency_contact: null,
  height_weight: '',
  medical_history: '',
  allergy_history: '',
  medications: '',
  care_taboos: '',
  special_care: '',
}

/**
 * Takes away what a deleted account has told of itself and its elders. Orders keep their own copies,
 * as the law asks; an elder's record stays without a name, for plans and assessments point to it.
 */
export function forgetRecordsOf(db: Db, accountId: number) {
  const own = { accountId }
  for (const { id } of db(elders).list(own)) db(elders).update(id, NOBODY)
  for (const { id } of db(ownWords).list(own)) db(ownWords).remove(id)
  for (const { id } of db(profiles).list(own)) db(profiles).remove(id)
  for (const { id } of db(serviceAddresses).list(own)) db(serviceAddresses).remove(id)
  for (const { id } of db(shippingAddresses).list(own)) db(shippingAddresses).remove(id)
}
