import type { Versioned } from '@/core/api/api'
import type { FormErrors } from '@/core/form/use-form'
import { safeRender } from '@/core/format/format'
import { safeObject } from '@/core/format/safe'
import {
  BABIES,
  type BusinessProfile,
  type BusinessType,
  HOUSE_TYPES,
  TIMES_OF_DAY,
} from '@/domain/catalog/business-profile'

export const MOST_PHOTOS = 3

const UNANSWERED = {
  houseType: '',
  area: '',
  floorCount: '',
  hasElevator: '',
  renovationAge: '',
  kitchenGrease: '',
  hasPet: '',
  momName: '',
  babyStage: '',
  babyDate: '',
  babyGender: '',
  preterm: '',
  delivery: '',
  houseArea: '',
  specialDiet: '',
  cookFamily: '',
  elderCohabit: '',
  description: '',
  expectTime: '',
  timePreference: '',
  specialNeeds: '',
}

/** The answers by their questions. Everything is held as text; an option as its key. */
type Answers = typeof UNANSWERED

/**
 * Each answer is a value of its own: what another phone has corrected stays beside what is changed
 * here.
 */
export type ProfileValues = Versioned<Answers & { addressId: number | null; photos: string[] }>

export interface Question {
  key: keyof Answers
  label: string
  /** What is said when the question is left open; only a required one has it. */
  missing?: string
  /** The labels of the options by their keys. */
  options?: Record<string, string>
  placeholder?: string
  multiline?: true
  /** What a number looks like, and what is said to anything else. */
  number?: { pattern: RegExp; inputMode: 'decimal' | 'numeric'; refusal: string }
}

const AREA = {
  label: '房屋面积（㎡）',
  placeholder: '如 89',
  number: { pattern: /^\d{1,6}(\.\d+)?$/, inputMode: 'decimal', refusal: '请填写房屋面积' },
} as const

const HOUSE: Question[] = [
  {
    key: 'houseType',
    label: '房屋类型',
    missing: '请选择房屋类型',
    options: HOUSE_TYPES,
  },
  { key: 'area', ...AREA, missing: '请填写房屋面积' },
  {
    key: 'floorCount',
    label: '所在楼层',
    placeholder: '如 6',
    missing: '请填写所在楼层',
    number: { pattern: /^-?\d{1,3}$/, inputMode: 'numeric', refusal: '请填写所在楼层' },
  },
  { key: 'hasElevator', label: '是否有电梯', options: { yes: '有电梯', no: '无电梯' } },
  {
    key: 'renovationAge',
    label: '装修年限',
    options: { lt1: '1 年内', lt3: '1-3 年', gt3: '3 年以上' },
  },
  {
    key: 'kitchenGrease',
    label: '厨房油污程度',
    options: { light: '轻度', medium: '中度', heavy: '重度' },
  },
  { key: 'hasPet', label: '是否有宠物', options: { yes: '有', no: '无' } },
]

const maternity = (date: string): Question[] => [
  { key: 'momName', label: '宝妈姓名', placeholder: '如 王芳', missing: '请填写宝妈姓名' },
  {
    key: 'babyStage',
    label: '宝宝情况',
    missing: '请选择宝宝情况',
    options: { pregnant: '孕期（待产）', born: '已生产' },
  },
  { key: 'babyDate', label: date, placeholder: '如 2025-06-18', missing: `请填写${date}` },
  { key: 'babyGender', label: '宝宝性别', options: BABIES },
  { key: 'preterm', label: '是否早产', options: { yes: '早产', no: '足月' } },
  { key: 'delivery', label: '分娩方式', options: { natural: '顺产', c_section: '剖腹产' } },
  { key: 'houseArea', ...AREA },
  {
    key: 'specialDiet',
    label: '特殊饮食要求',
    placeholder: '如 忌辛辣、需下奶汤',
    multiline: true,
  },
  { key: 'cookFamily', label: '是否需要做全家饭', options: { yes: '需要', no: '不需要' } },
  { key: 'elderCohabit', label: '是否老人同住', options: { yes: '是', no: '否' } },
]

const JOB: Question[] = [
  {
    key: 'description',
    label: '故障 / 搬运描述',
    missing: '请填写故障或搬运描述',
    placeholder: '如 马桶堵塞漏水，需上门维修；或 3 公里内搬家，两柜一床一洗衣机',
    multiline: true,
  },
  { key: 'expectTime', label: '期望上门时间', placeholder: '如 工作日白天优先' },
]

/** The questions that every type of profile asks. */
export const WISHES: Question[] = [
  {
    key: 'timePreference',
    label: '服务时段偏好',
    options: TIMES_OF_DAY,
  },
  {
    key: 'specialNeeds',
    label: '特殊要求',
    multiline: true,
    placeholder: '如 家有婴儿需静音作业 / 不使用刺激性清洁剂',
  },
]

export const TITLES = {
  housekeeping: { screen: '家政服务建档', section: '房屋情况' },
  maternity: { screen: '母婴服务建档', section: '母婴情况' },
  repair_move: { screen: '维修搬家建档', section: '服务情况' },
} as const satisfies Record<BusinessType, object>

export function questionsOf(type: BusinessType, { babyStage }: Answers): Question[] {
  if (type === 'maternity') return maternity(babyStage === 'born' ? '生产日期' : '预产期')
  return type === 'housekeeping' ? HOUSE : JOB
}

/** What the form shows of a profile, or of none yet. */
export function valuesOf(profile?: BusinessProfile): ProfileValues {
  const { photos, ...answers } = safeObject(profile?.payload)
  const told = Object.entries(answers).map(([key, one]) => [key, safeRender(one)])
  return {
    ...UNANSWERED,
    ...Object.fromEntries(told),
    version: profile?.version,
    addressId: profile?.address_id ?? null,
    photos: Array.isArray(photos) ? photos.filter(Boolean).slice(0, MOST_PHOTOS) : [],
  }
}

/** What a profile tells, a line for each answer. */
export function answerLines(type: BusinessType, profile: BusinessProfile) {
  const answers = valuesOf(profile)
  return [...questionsOf(type, answers), ...WISHES].flatMap(({ key, label, options }) => {
    const answer = answers[key]
    return answer ? [`${label}：${options?.[answer] ?? answer}`] : []
  })
}

/**
 * Reads an answer. Chinese keyboards also write full-width digits, and "6楼" is an answer as well.
 */
const answerTo = ({ key, number }: Question, answers: Answers) => {
  const text = answers[key].trim()
  return number ? text.replace(/\s*(楼|层|㎡|平米|平方米|平)$/, '').normalize('NFKC') : text
}

function faultOf(question: Question, answers: Answers) {
  const { missing, number } = question
  const answer = answerTo(question, answers)
  if (!answer) return missing
  return number && !number.pattern.test(answer) ? number.refusal : undefined
}

export const profileErrors = (
  type: BusinessType,
  values: ProfileValues,
): FormErrors<ProfileValues> => ({
  addressId: values.addressId === null ? '请选择服务地址（基本信息）' : undefined,
  ...Object.fromEntries(questionsOf(type, values).map((one) => [one.key, faultOf(one, values)])),
})

/** The answers as they are stored. What was left open is left out. */
export function payloadOf(type: BusinessType, values: ProfileValues) {
  const { photos } = values
  const given = [...WISHES, ...questionsOf(type, values)].flatMap((question) => {
    const answer = answerTo(question, values)
    return answer ? [[question.key, question.number ? Number(answer) : answer]] : []
  })
  return { ...Object.fromEntries(given), ...(photos.length > 0 && { photos }) }
}
