import type { FormErrors } from '@/core/form/use-form'
import { safeRender } from '@/core/format/format'
import { COMPANY_NAME } from '@/domain/home/site-config'

const CREDIT_CODE = process.env.EXPO_PUBLIC_CREDIT_CODE || '91510100MA00000000'
const ICP_NO = process.env.EXPO_PUBLIC_ICP_NO || '蜀ICP备00000000号'

type InfoField = { label: string; hint: string; placeholder?: string; multiline?: true }

const FIELDS = {
  slogan: {
    label: '品牌 Slogan',
    hint: '对外品牌口号，展示于关于页/官网',
    placeholder: '用心守护每一份信赖',
  },
  icpNo: { label: 'ICP 备案号', hint: `如 ${ICP_NO}`, placeholder: ICP_NO },
  policeNo: { label: '公安网备号', hint: '关于页备案信息展示，无则留空' },
  algorithmNo: { label: '算法备案号', hint: '关于页备案信息展示，无则留空' },
  companyName: {
    label: '公司主体全称',
    hint: '关于页版权与工商信息展示的主公司名',
    placeholder: COMPANY_NAME,
  },
  creditCode: { label: '统一社会信用代码', hint: '关于页工商信息展示', placeholder: CREDIT_CODE },
  copyrightYears: {
    label: 'Copyright 年份区间',
    hint: '如 2025-2026 或 2025',
    placeholder: '2025',
  },
  siteUrl: { label: '官网首页地址', hint: '关于页「访问官网首页」跳转链接，无则隐藏' },
  rateUrl: { label: '去评分链接', hint: '应用商店评分页 URL，无则隐藏入口' },
  intro: {
    label: '功能介绍',
    hint: '关于页功能介绍模块正文',
    multiline: true,
    placeholder:
      '全国连锁居家养老服务平台，提供居家生活照料、专业医疗护理、康复理疗训练等一站式居家养老服务。',
  },
  feedbackUrl: { label: '投诉入口链接', hint: '投诉/反馈页 URL，无则隐藏入口' },
  feedbackText: { label: '投诉入口文案', hint: '投诉入口展示文案，无则隐藏入口' },
  filingText: {
    label: '备案与资质编号',
    hint: 'ICP/养老机构/增值电信等资质编号，用 ｜ 分隔',
    multiline: true,
    placeholder: ICP_NO,
  },
  aboutText: {
    label: '关于我们文案',
    hint: '设置页「关于」一行展示',
    placeholder: '全国连锁居家养老服务平台 · 概念版',
  },
  versionText: {
    label: '当前版本号',
    hint: '如 v1.0.0 (Build 20250618)，发版后在此更新',
    placeholder: 'v1.0.0 (Build 20250618)',
  },
} satisfies Record<string, InfoField>

type FieldName = keyof typeof FIELDS

/** The fields of the form. A placeholder is also the value while nothing is stored. */
export const INFO_FIELDS: Record<FieldName, InfoField> = FIELDS

/** The lines of the form. */
export const INFO_ROWS: FieldName[][] = [
  ['slogan', 'icpNo'],
  ['policeNo', 'algorithmNo'],
  ['companyName', 'creditCode'],
  ['copyrightYears', 'siteUrl'],
  ['rateUrl'],
  ['intro'],
  ['feedbackUrl', 'feedbackText'],
  ['filingText'],
  ['aboutText', 'versionText'],
]

/** The places in which the apps show an agreement, by the fields that hold its id. */
export const AGREEMENT_SLOTS = [
  { field: 'softwareLicenseAgreementId', label: '软件许可及服务协议' },
  { field: 'privacyAgreementId', label: '隐私保护指引' },
  { field: 'userAgreementAgreementId', label: '用户服务协议' },
  { field: 'personalInfoAgreementId', label: '个人信息收集清单' },
] as const

export type SlotField = (typeof AGREEMENT_SLOTS)[number]['field']

export type PlatformInfo = Record<'supervisePhone' | FieldName | SlotField, string>

export function formOfInfo(stored: unknown) {
  const text = (name: string) => safeRender((stored as Record<string, unknown> | null)?.[name])
  return Object.fromEntries([
    ['supervisePhone', text('supervisePhone')],
    ...Object.entries(INFO_FIELDS).map(([name, { placeholder = '' }]) => [
      name,
      text(name) || placeholder,
    ]),
    ...AGREEMENT_SLOTS.map(({ field }) => [field, text(field)]),
  ]) as PlatformInfo
}

export function infoErrors({ supervisePhone }: PlatformInfo): FormErrors<PlatformInfo> {
  const { length } = supervisePhone.trim()
  if (length === 0) return { supervisePhone: '客服电话（归口）不能为空' }
  return length > 30 ? { supervisePhone: '客服电话过长' } : {}
}

export const infoToStore = (info: PlatformInfo) =>
  Object.fromEntries(Object.entries(info).map(([name, text]) => [name, text.trim()]))
