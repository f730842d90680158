import type { IdCardOcrResult } from '@/identity/id-card/id-card-ocr'
import { recordOf } from '../caregiver/record'
import { Refusal } from '../core/answer'
import type { Account } from '../core/auth'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { storedFiles } from '../files/stored-files'
import { birthDateOf } from './id-number'
import { LEAST_BYTES, recognise } from './recognition'
import { sampleHolders } from './sample-holders'

/**
 * Stands for the recognition service, which production has to bring: each photo shows one of the
 * sample people, and the same photo always the same one.
 */
export const idCardOcr: Area = {
  name: 'id-card-ocr',
  routes(api) {
    for (const role of ['family', 'caregiver'] as const) {
      api.post(`/api/v1/${role}/id-card/ocr`, role, ({ db, caller, body, now }) =>
        recognise({ db, now }, (): IdCardOcrResult => {
          const { imageKey, side } = body
          if (!imageKey) throw new Refusal(400, 'MISSING_IMAGE', '缺少图片，请重新上传')
          const photo = db(storedFiles).find({ key: String(imageKey), ownerId: caller.id })
          if (!photo) throw new Refusal(400, 'INVALID_IMAGE_KEY', '图片标识无效，请重新上传')
          if (!photo.type.startsWith('image/') || photo.size < LEAST_BYTES) {
            const message = '图片较模糊，请重新拍摄或手动填写'
            return { ok: false, code: 'OCR_IMAGE_BLUR', message }
          }
          const { authority, validPeriod, ...front } =
            sampleHolders[Buffer.from(photo.hash, 'hex')[0]! % sampleHolders.length]!
          if (side === 'back') return { ok: true, authority, validPeriod }
          return { ok: true, ...front, ...verifiedHolder(db, caller) }
        }),
      )
    }
  },
}

/**
 * The holder whom a caregiver's photo of a card shows once her name is verified: she photographs
 * her own.
 */
function verifiedHolder(db: Db, { id, profile }: Account) {
  const idNumber = recordOf(db, id).idCardNo
  if (!idNumber || !profile.idVerified) return undefined
  const gender = Number(idNumber[16]) % 2 ? '男' : '女'
  return { name: profile.realName, idNumber, gender, birthDate: birthDateOf(idNumber) }
}
