import { collection, type Row } from '../core/store'

/**
 * Who a family member has proven to be, under the account's id. No form of the profile changes it.
 * A caregiver's is part of her record.
 */
interface RealName extends Row {
  name: string
  idCardNo: string
  frontKey?: string
  backKey?: string
  /** What else the card says, as its holder has confirmed it. */
  card?: Record<string, string>
}

export const realNames = collection<RealName>('real_names', ['idCardNo'])
