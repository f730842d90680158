import type { FamilyBasicProfile, FamilyMe } from '@/family/account/profile/profile-requests'
import { Refusal } from '../core/answer'
import type { Account } from '../core/auth'
import { type Fields, limitedText } from '../core/body'
import { collection, type Db, type Row } from '../core/store'

type Words = Pick<FamilyBasicProfile & FamilyMe, 'realName' | 'gender' | 'relation' | 'signature'>

/** What a family member or a caregiver says of herself. The verified name, which signs, is the account's own. */
export const ownWords = collection<Row & Words & { accountId: number }>('family_profiles', [
  'accountId',
])

export function ownWordsOf(db: Db, { id, profile }: Account): Words {
  const { realName, gender, relation, signature } = db(ownWords).find({ accountId: id }) ?? {}
  return { realName: realName ?? profile.realName, gender, relation, signature }
}

export function changeOwnWords(db: Db, account: Account, body: Fields): Words {
  const old = db(ownWords).find({ accountId: account.id })
  const words = {
    realName: limitedText(body.realName, 50, '姓名') || old?.realName,
    signature: limitedText(body.signature, 30, '签名') || old?.signature,
    gender: oneOf(['male', 'female', 'unknown'], body.gender, '性别') ?? old?.gender,
    relation: oneOf(['self', 'child', 'spouse', 'other'], body.relation, '关系') ?? old?.relation,
  }
  if (old) db(ownWords).update(old.id, words)
  else db(ownWords).insert({ accountId: account.id, ...words })
  return ownWordsOf(db, account)
}

function oneOf<const Code>(codes: Code[], value: unknown, label: string) {
  const code = codes.find((one) => one === value)
  if (value !== undefined && !code) throw new Refusal(400, 'BAD_FIELD', `${label}不正确`)
  return code
}
