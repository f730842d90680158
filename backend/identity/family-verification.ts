import { phoneField } from '../auth/fields'
import { givePhone } from '../auth/phone'
import { spendSmsCode } from '../auth/sms-codes'
import { Refusal } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { type Fields, limitedText, trimmedText } from '../core/body'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { uploadedFile } from '../files/uploaded-key'
import { refuseImpossibleBirth, soundIdNumber } from './id-number'
import { realNames } from './real-names'

const CARD_FIELDS = {
  birthDate: '出生日期',
  gender: '性别',
  nationality: '民族',
  address: '身份证地址',
  authority: '签发机关',
  validPeriod: '证件有效期',
  validFrom: '证件有效期',
  validUntil: '证件有效期',
}

/** A family member's real name: one submission, and final at once. */
export const familyVerification: Area = {
  name: 'family-verification',
  routes(api) {
    api.post('/api/v1/family/verify-identity', 'family', ({ db, caller, now, body }) => {
      const person = personOf(body)
      if (caller.profile.idVerified) {
        const known = db(realNames).get(caller.id)
        if (known?.name === person.name && known.idCardNo === person.idCardNo) return { ok: true }
        throw new Refusal(409, 'ALREADY_VERIFIED', '该账号已完成实名认证，不能更改')
      }
      const record = {
        ...person,
        frontKey: uploadedFile(db, caller.id, body.idCardFrontKey, 'image').key,
        backKey: uploadedFile(db, caller.id, body.idCardBackKey, 'image').key,
        card: cardOf(body),
      }
      const phone = phoneField(body)
      if (!caller.phone) {
        const code = trimmedText(body.code)
        const refusal = spendSmsCode(db, { phone, scene: 'verify', code, now })
        if (refusal) return refusal.answer
        givePhone(db, caller, phone)
      } else if (phone !== caller.phone) {
        throw new Refusal(400, 'PHONE_MISMATCH', '实名手机号须与登录手机号一致')
      }
      refuseTakenNumber(db, caller, person.idCardNo)
      db(realNames).put({ ...record, id: caller.id })
      const profile = { ...caller.profile, realName: person.name, idVerified: true }
      db(accounts).update(caller.id, { profile })
      return { ok: true }
    })
  },
  seedsAfter: ['login'],
  seed(db) {
    const account = db(accounts).find({ role: 'family', phone: '13800000001' })
    const person = { name: '林晓雯', idCardNo: '510199198503120025' }
    if (account) db(realNames).put({ ...person, id: account.id })
  },
}

function personOf(body: Fields) {
  refuseImpossibleBirth(body.birthDate)
  const name = limitedText(body.realName, 20, '姓名')
  if (name.length < 2) throw new Refusal(400, 'BAD_NAME', '请输入真实姓名（至少2个字）')
  return { name, idCardNo: soundIdNumber(trimmedText(body.idCardNo)) }
}

const cardOf = (body: Fields) =>
  Object.fromEntries(
    Object.entries(CARD_FIELDS)
      .map(([field, label]) => [field, limitedText(body[field], 200, label)] as const)
      .filter(([, text]) => text),
  )

/** Refuses an ID number that another family's account has: a person has one account in each app. */
function refuseTakenNumber(db: Db, { id }: Account, idCardNo: string) {
  if (db(realNames).find({ idCardNo }, (holder) => holder.id !== id)) {
    throw new Refusal(409, 'ID_NUMBER_TAKEN', '该身份证号已被其他账号认证，如有疑问请联系客服')
  }
}
