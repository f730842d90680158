import type { CertRule } from '@/caregiver/verify/qualifications/qualification-types'

const rules = (required: string[], optional: string[] = []): CertRule[] => [
  ...required.map((certType) => ({ certType, required: true })),
  ...optional.map((certType) => ({ certType, required: false })),
]

/** The certificates of each profession, in the order in which the professions are offered. */
export const PROFESSIONS: Record<string, CertRule[]> = {
  养老护理员: rules(['养老护理员证', '健康证'], ['上岗证']),
  护士: rules(['护士执业证', '健康证']),
  康复治疗师: rules(['康复治疗师证', '健康证']),
  陪诊员: rules(['陪诊员', '健康证'], ['上岗证']),
  月嫂: rules(['月嫂资格证', '健康证']),
  保洁员: rules(['健康证'], ['上岗证']),
  洗涤工: rules(['无犯罪记录证明']),
  搬家师傅: rules(['无犯罪记录证明']),
  代办跑腿: [],
}

/** Those with a number and an end. Of all others the photo is enough. */
export const CERT_TYPES = [
  '养老护理员证',
  '健康证',
  '上岗证',
  '护士执业证',
  '康复治疗师证',
  '陪诊员',
  '月嫂资格证',
]
