import type { ElderRecord, EmergencyContact } from '@/domain/elders/elder-record'
import type { ElderSaveBody } from '@/family/account/elders/elder-form'
import { ownOr404, Refusal } from '../core/answer'
import { accounts } from '../core/auth'
import { type Fields, limitedText, requiredText } from '../core/body'
import { localTime } from '../core/clock'
import { maskedIdCardNo } from '../core/masks'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { saysAll } from '../core/repeats'
import { collection, type Db, type Row } from '../core/store'
import { refuseOutdated, withVersion } from '../core/versions'
import { signedAddress, storedFiles } from '../files/stored-files'
import { serviceOrders } from '../orders/order-record'
import { homesOf } from './elder-homes'
import { sampleElders } from './sample-elders'

/** What only answers tell of an elder. */
type Answered = 'version' | 'home_ids' | 'id_card_masked' | 'id_card_front_url' | 'id_card_back_url'

/** What a family has told of an elder. The ID number is whole: no family gets to see it again. */
export interface Elder extends Row, Omit<ElderRecord, Answered> {
  accountId: number
  created_at?: string
  id_card_front_key: string | null
  id_card_back_key: string | null
  emergency_contact: EmergencyContact | null
}

export const elders = collection<Elder>('elders', ['accountId'])

/** Those whom a family cares for, and what its caregivers have to know of them. */
export const familyElders: Area = {
  name: 'family-elders',
  routes(api) {
    api.get('/api/v1/family/elders', 'family', ({ db, caller, request, now }) => {
      const homes = homesOf(db, caller.id)
      return db(elders)
        .list({ accountId: caller.id })
        .map((elder) => ({
          ...forFamily(elder, (key) => signedAddress({ request, now }, key)),
          home_ids: homes(elder),
        }))
    })

    api.post('/api/v1/family/elders', 'family', ({ db, caller, body, now }) => {
      const fields = fieldsOf(body)
      const idCardNo = idCardNoOf(body)
      if (!idCardNo) throw new Refusal(400, 'ID_NUMBER_MISSING', '请填写老人身份证号')
      const record = {
        ...fields,
        accountId: caller.id,
        id_card_no: idCardNo,
        id_card_front_key: photoOf(db, caller.id, body.idCardFrontKey) ?? null,
        id_card_back_key: photoOf(db, caller.id, body.idCardBackKey) ?? null,
      }
      const first = db(elders).find({ accountId: caller.id }, (one) => saysAll(one, record))
      if (first) return { ok: true, id: first.id }
      refuseSecondRecord(db, caller.id, idCardNo)
      const { id } = db(elders).insert({
        ...record,
        created_at: localTime(now),
        disability_level: null,
        assessment_date: null,
        assessment_expiry: null,
      })
      return { ok: true, id }
    })

    api.put('/api/v1/family/elders/:id', 'family', ({ db, caller, params, body, request }) => {
      const elder = ownOr404(
        db(elders).get(Number(params.id)),
        (one) => one.accountId === caller.id,
      )
      refuseOutdated(request, pick(elder, WRITTEN))
      const idCardNo = idCardNoOf(body) ?? elder.id_card_no
      if (idCardNo) refuseSecondRecord(db, caller.id, idCardNo, elder.id)
      const { emergency_contact: contact, ...fields } = fieldsOf(body)
      if (isInUse(db, elder)) refuseOtherPerson(elder, { ...fields, id_card_no: idCardNo })
      const [front, back] = [body.idCardFrontKey, body.idCardBackKey].map((key) =>
        photoOf(db, caller.id, key),
      )
      db(elders).update(elder.id, {
        ...fields,
        // Families do not see how the contact is related: it goes only with the person.
        emergency_contact:
          contact && contact.name === elder.emergency_contact?.name
            ? { ...elder.emergency_contact, ...contact }
            : contact,
        id_card_no: idCardNo,
        id_card_front_key: front === undefined ? elder.id_card_front_key : front,
        id_card_back_key: back === undefined ? elder.id_card_back_key : back,
      })
      return { ok: true, id: elder.id }
    })
  },
  seedsAfter: ['login'],
  seed(db) {
    const family = db(accounts).find({ role: 'family', phone: '13800000001' })
    if (!family) return
    for (const elder of sampleElders) db(elders).insert({ ...elder, accountId: family.id })
  },
}

/** What a save replaces as a whole. The ID number and its photos stay when it leaves them out. */
const WRITTEN = [
  'name',
  'gender',
  'age',
  'address',
  'height_weight',
  'medical_history',
  'allergy_history',
  'medications',
  'care_level',
  'mobility',
  'diet_notes',
  'toilet_care',
  'care_taboos',
  'special_care',
  'barrier_free',
  'emergency_contact',
] as const satisfies (keyof ReturnType<typeof fieldsOf>)[]

function forFamily(elder: Elder, addressOf: (key: string) => string): ElderRecord {
  const { id_card_front_key: front, id_card_back_key: back } = elder
  const masked = elder.id_card_no && maskedIdCardNo(elder.id_card_no)
  return {
    ...pick(elder, ['id', 'disability_level', 'assessment_date', 'assessment_expiry']),
    ...withVersion(pick(elder, WRITTEN)),
    id_card_no: masked,
    id_card_masked: masked,
    id_card_front_url: front && addressOf(front),
    id_card_back_url: back && addressOf(back),
  }
}

const TEXT_LIMIT = 500

/** Everything that the form holds: what it leaves out is empty from now on. */
function fieldsOf(body: Fields) {
  const text = (name: keyof ElderSaveBody, label: string) =>
    limitedText(body[name], TEXT_LIMIT, label)
  const age = Number(body.age)
  if (!(age >= 1 && age <= 120)) throw new Refusal(400, 'BAD_AGE', '年龄需为 1~120 的数字')
  const { barrierFree } = body
  return {
    name: requiredText(body.name, 50, '用户姓名'),
    age,
    gender: text('gender', '性别'),
    address: text('address', '居住地址'),
    height_weight: text('heightWeight', '身高体重'),
    medical_history: text('medicalHistory', '既往病史'),
    allergy_history: text('allergyHistory', '过敏史'),
    medications: text('medications', '用药情况'),
    care_level: text('careLevel', '护理等级'),
    mobility: text('mobility', '移动能力'),
    diet_notes: text('dietNotes', '饮食情况'),
    toilet_care: text('toiletCare', '如厕情况'),
    care_taboos: text('careTaboos', '照护禁忌'),
    special_care: text('specialCare', '特殊照护要求'),
    barrier_free: Array.isArray(barrierFree) ? barrierFree.slice(0, 20).map(String) : [],
    emergency_contact: contactOf(body.emergencyContact),
  }
}

function contactOf(value: unknown): EmergencyContact | null {
  const contact = (value ?? {}) as Fields
  const name = limitedText(contact.name, 50, '联系人姓名')
  const phone = limitedText(contact.phone, 20, '联系人手机号')
  return name && phone ? { name, phone } : null
}

function idCardNoOf({ idCardNo }: Fields): string | undefined {
  if (typeof idCardNo !== 'string' || !idCardNo.trim()) return undefined
  const number = idCardNo.trim().toUpperCase()
  if (/^\d{17}[\dX]$/.test(number)) return number
  throw new Refusal(400, 'ID_NUMBER_INVALID', '身份证号需 18 位，前 17 位为数字')
}

function refuseSecondRecord(db: Db, accountId: number, idCardNo: string, ownId?: number) {
  const twin = db(elders).find({ accountId, id_card_no: idCardNo })
  if (!twin || twin.id === ownId) return
  const text = `该身份证号已用于「${twin.name}」的档案，请直接编辑该档案`
  throw new Refusal(409, 'ELDER_EXISTS', text)
}

/** Whether a record holds more than what its family has typed: level and visits are hers. */
const isInUse = (db: Db, { id, accountId, disability_level }: Elder) =>
  disability_level !== null ||
  !!db(serviceOrders).find({ accountId }, ({ elder_ids }) => !!elder_ids?.includes(id))

type Person = Pick<Elder, 'name' | 'gender' | 'id_card_no'>

/**
 * A correction leaves the name as it is, or all else that tells who she is; what is filled in for the
 * first time tells nothing.
 */
function refuseOtherPerson(old: Person, { name, gender, id_card_no }: Person) {
  const isSame = gender === (old.gender || gender) && id_card_no === (old.id_card_no || id_card_no)
  if (name === old.name || isSame) return
  const text =
    '这像是另一位老人，请返回后点「+ 建档」新建档案。如果只是更正，请先只改姓名并保存，再改性别和身份证号'
  throw new Refusal(409, 'OTHER_ELDER', text)
}

/** What becomes of an elder's photo: nothing when it stays as it is, null when it goes. */
function photoOf(db: Db, ownerId: number, key: unknown): string | null | undefined {
  if (key === undefined) return undefined
  if (key === '') return null
  const file = typeof key === 'string' && db(storedFiles).find({ key, ownerId })
  if (!file) throw new Refusal(400, 'INVALID_IMAGE_KEY', '图片标识无效，请重新上传')
  return file.key
}
