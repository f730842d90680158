import { ApiError } from '@/core/api/api'
import { completedYears, isCalendarDay } from '@/domain/id-card/id-card-number'

/** What the server has read from the photo of one side of an ID card. */
export type IdCardOcrResult = {
  /** Whether something usable was read. Even when it is false, some fields may have been. */
  ok?: boolean
  code?: string
  message?: string
  name?: string
  idNumber?: string
  gender?: string | number
  nationality?: string
  birthDate?: string
  address?: string
  authority?: string
  validPeriod?: string
  validFrom?: string
  validUntil?: string
}

/** What was read from the side with the portrait. A field is there only when it was read. */
export type OcrFrontFields = {
  name?: string
  idNumber?: string
  gender?: '男' | '女'
  nationality?: string
  birthDate?: string
  address?: string
  age?: number
}

/** What was read from the side with the emblem. */
export type OcrBackFields = {
  authority?: string
  validPeriod?: string
  validFrom?: string
  validUntil?: string
}

/** What forms write beside a field that was filled for the user. */
export const SOURCE_LABEL = {
  manual: '',
  ocr: '自动识别',
  derived: '由证件号自动计算',
  computed: '由证件号自动计算',
  gps: '实时定位',
  poi: '周边选点',
} as const

export type FieldSource = keyof typeof SOURCE_LABEL

type Answer = IdCardOcrResult | null | undefined

const textOf = (value: unknown) => String(value ?? '').trim()

export function parseOcrFront(answer: Answer): OcrFrontFields {
  const birthDate = textOf(answer?.birthDate)
  return readFields({
    name: textOf(answer?.name),
    idNumber: textOf(answer?.idNumber).toUpperCase(),
    gender: normalizeGender(answer?.gender),
    nationality: textOf(answer?.nationality),
    birthDate,
    address: textOf(answer?.address),
    age: calcAgeFromBirthDate(birthDate) ?? undefined,
  })
}

export function parseOcrBack(answer: Answer): OcrBackFields {
  const validFrom = textOf(answer?.validFrom)
  const validUntil = textOf(answer?.validUntil)
  const period = validFrom || validUntil ? `${validFrom}~${validUntil || '长期'}` : ''
  return readFields({
    authority: textOf(answer?.authority),
    validPeriod: textOf(answer?.validPeriod) || period,
    validFrom,
    validUntil,
  })
}

const readFields = <Fields extends object>(fields: Fields) =>
  Object.fromEntries(
    Object.entries(fields).filter(([, value]) => value !== undefined && value !== ''),
  ) as Partial<Fields>

export function normalizeGender(value: unknown): '男' | '女' | undefined {
  const text = textOf(value).toLowerCase()
  if (['男', '男性', 'male', 'm', '1'].includes(text)) return '男'
  if (['女', '女性', 'female', 'f', '2'].includes(text)) return '女'
  return undefined
}

export function calcAgeFromBirthDate(text: unknown): number | null {
  const [, year, month, day] = /^(\d{4})[-/](\d\d?)[-/](\d\d?)$/.exec(textOf(text)) ?? []
  if (!year || !month || !day || !isCalendarDay(year, month, day)) return null
  const age = completedYears(`${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`)
  return age >= 0 && age <= 150 ? age : null
}

export const UNREADABLE = '本次影像未能识别，请手动填写或重新拍摄'

const CODE_TEXTS: Record<string, string> = {
  INVALID_IMAGE_KEY: '图片标识无效，请重新上传',
  OCR_NOT_CONFIGURED: '证件自动识别未配置，请手动填写，或联系平台配置识别服务',
  OCR_QUOTA_EXCEEDED: '识别服务余额不足，请手动填写信息；充值后识别将自动恢复',
  OCR_PROVIDER_AUTH_ERROR: '识别服务鉴权失败，请联系平台检查识别服务配置',
  OCR_PROVIDER_ERROR: '识别服务暂时不可用，请稍后重试，或手动填写',
  OCR_IMAGE_BLUR: '图片较模糊，请重新拍摄或手动填写',
  OCR_NO_FIELD: '本次影像未识别到有效字段，请手动填写',
  ID_NUMBER_INVALID: '身份证号识别无效，请核对或手动填写',
  MISSING_IMAGE: '缺少图片，请重新上传',
}

/** The codes that another attempt cannot mend: the user fills in the fields. */
export const FINAL_OCR_CODES = ['OCR_QUOTA_EXCEEDED', 'OCR_NOT_CONFIGURED']

export const isRetryableOcrError = (code?: string | null) => !FINAL_OCR_CODES.includes(code ?? '')

export const getOcrErrorCode = (error: unknown): string | undefined =>
  error instanceof ApiError ? error.data?.code : undefined

/** Words a recognition that failed as a request. */
export function describeOcrError(error: unknown): string {
  if (!(error instanceof ApiError)) return UNREADABLE
  const { error: own, message, reason, code } = error.data ?? {}
  if ([own, message, reason].some((text) => typeof text === 'string' && text)) return error.message
  return CODE_TEXTS[code ?? ''] ?? '识别服务暂时不可用，请手动填写'
}
