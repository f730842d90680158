import {
  BABIES,
  BABY_STAGES,
  type BusinessType,
  HOUSE_TYPES,
  TIMES_OF_DAY,
} from '@/domain/catalog/business-profile'
import { badField } from '../core/answer'
import { type Fields, limitedText } from '../core/body'

/** Its label, and what it takes: one of some options, a number with its unit, or else a text. */
type Question = { label: string; options?: Record<string, string>; unit?: string; needed?: true }

const yesNo = (label: string, yes: string, no: string) => ({ label, options: { yes, no } })

const COMMON: Record<string, Question> = {
  timePreference: {
    label: '时段偏好',
    options: TIMES_OF_DAY,
  },
  specialNeeds: { label: '特殊要求' },
}

const QUESTIONS: Record<BusinessType, Record<string, Question>> = {
  housekeeping: {
    houseType: {
      label: '房屋类型',
      options: HOUSE_TYPES,
      needed: true,
    },
    area: { label: '房屋面积', unit: '㎡', needed: true },
    floorCount: { label: '所在楼层', unit: '层', needed: true },
    hasElevator: yesNo('电梯', '有', '无'),
    renovationAge: {
      label: '装修年限',
      options: { lt1: '1 年内', lt3: '1-3 年', gt3: '3 年以上' },
    },
    kitchenGrease: { label: '厨房油污', options: { light: '轻度', medium: '中度', heavy: '重度' } },
    hasPet: yesNo('宠物', '有', '无'),
    ...COMMON,
  },
  maternity: {
    momName: { label: '宝妈姓名', needed: true },
    babyStage: { label: '宝宝情况', options: BABY_STAGES, needed: true },
    babyDate: { label: '预产或生产日期' },
    babyGender: { label: '宝宝性别', options: BABIES },
    preterm: yesNo('是否早产', '早产', '足月'),
    delivery: { label: '分娩方式', options: { natural: '顺产', c_section: '剖腹产' } },
    houseArea: { label: '房屋面积', unit: '㎡' },
    specialDiet: { label: '饮食要求' },
    cookFamily: yesNo('做全家饭', '需要', '不需要'),
    elderCohabit: yesNo('老人同住', '是', '否'),
    ...COMMON,
  },
  repair_move: {
    description: { label: '故障或搬运描述', needed: true },
    expectTime: { label: '期望上门时间' },
    ...COMMON,
  },
}

export const isBusinessType = (type: unknown): type is BusinessType =>
  typeof type === 'string' && Object.hasOwn(QUESTIONS, type)

/** The answers that belong to a type of profile; whatever else was sent is dropped. */
export function answersOf(type: BusinessType, sent: Fields): Fields {
  const answers = Object.entries(QUESTIONS[type]).flatMap(([key, question]) => {
    const { label, options, unit, needed } = question
    const answer = unit ? (sent[key] ?? '') : limitedText(sent[key], 500, label)
    if (answer === '' && !needed) return []
    const isSound = unit
      ? typeof answer === 'number'
      : answer !== '' && (!options || Object.hasOwn(options, String(answer)))
    if (!isSound) throw badField(`请${options ? '选择' : '填写'}${label}`)
    return [[key, answer]]
  })
  return Object.fromEntries(answers)
}

/** What the caregiver reads of a profile: a line for each answer. */
export const profileSummary = ({ type, payload }: { type: BusinessType; payload: Fields }) =>
  Object.entries(QUESTIONS[type])
    .filter(([key]) => payload[key] !== undefined)
    .map(([key, { label, options, unit = '' }]) => {
      const answer = String(payload[key])
      return `${label}：${options?.[answer] ?? answer}${unit}`
    })
    .join('\n')
