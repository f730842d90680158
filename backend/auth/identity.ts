import { Refusal } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import type { Fields } from '../core/body'
import type { Db } from '../core/store'
import { hashPassword, isPassword } from './passwords'

/** Compares name and ID number with the account's record, or begins it with them. */
export function checkOrKeepIdentity(db: Db, account: Account, body: Fields): Refusal | undefined {
  if (!account.needCard && !account.needOnboard) return undefined
  const [name = '', number = ''] = [body.name, body.idCardNo].map((value) =>
    typeof value === 'string' ? value.trim() : '',
  )
  if (!name || !/^\d{17}[\dX]$/i.test(number)) {
    throw new Refusal(400, 'IDENTITY_NEEDED', '请填写姓名和18位身份证号完成身份核验')
  }
  if (account.needOnboard) {
    const identityHash = hashIdentity(name, number)
    db(accounts).update(account.id, { identityHash, needOnboard: undefined, needCard: true })
  } else if (!account.identityHash || !isIdentity(name, number, account.identityHash)) {
    return new Refusal(400, 'IDENTITY_MISMATCH', '姓名或身份证号与建档信息不一致，请重新获取验证码')
  }
  return undefined
}

/** Hashes an identity as slowly as a password: a plain hash gives an ID number away. */
export const hashIdentity = (name: string, number: string) => hashPassword(textOf(name, number))

const isIdentity = (name: string, number: string, hash: string) =>
  isPassword(textOf(name, number), hash)

const textOf = (name: string, number: string) => `${name}\n${number.toUpperCase()}`
