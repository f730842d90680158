import type { FamilyBasicProfile, FamilyMe } from '@/family/account/profile/profile-requests'
import type { Account } from '../core/auth'
import { choiceField, type Fields, limitedText } from '../core/body'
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
    gender:
      body.gender === undefined
        ? old?.gender
        : choiceField(body.gender, ['male', 'female', 'unknown'], '性别不正确'),
    relation:
      body.relation === undefined
        ? old?.relation
        : choiceField(body.relation, ['self', 'child', 'spouse', 'other'], '关系不正确'),
  }
  if (old) db(ownWords).update(old.id, words)
  else db(ownWords).insert({ accountId: account.id, ...words })
  return ownWordsOf(db, account)
}
