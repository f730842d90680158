import type { RegionCascaderValue } from '@/console/regions'
import { dedupRegionParts } from '@/core/format/address'
import { PHONE, USERNAME } from '../admin-account'

/** The kinds of direct grant. `maxLevel` is the deepest division that the picker offers. */
export const GRANT_TYPES = [
  { key: 'city', label: '城市管理后台', hint: '地区选到「市」即可提交', maxLevel: 2 },
] as const

export type GrantType = (typeof GRANT_TYPES)[number]

export const GRANT_EFFECT =
  '授权开通后该地区用户的注册、订单、档案会自动归属到该地区后台，数据范围仅限本地区'

const NO_TEXTS = {
  username: '',
  password: '',
  name: '',
  phone: '',
  code: '',
  companyName: '',
  licenseNo: '',
  legalPersonName: '',
  legalPersonIdCard: '',
}

export type GrantForm = typeof NO_TEXTS & { type: GrantType; region?: RegionCascaderValue }

export const emptyGrant = (type: GrantType): GrantForm => ({ ...NO_TEXTS, type })

export const isComplete = (region?: RegionCascaderValue): region is RegionCascaderValue =>
  !!region?.provinceCode && !!region.cityCode

export function regionStatus(region?: RegionCascaderValue) {
  if (!isComplete(region)) return '尚未选到市级，提交按钮不可用'
  const { provinceName, cityName, districtName } = region
  return `已选满：${dedupRegionParts(provinceName, cityName, districtName).join(' ')}`
}

const isValid = (form: GrantForm) =>
  USERNAME.test(form.username.trim()) &&
  form.password.length >= 6 &&
  PHONE.test(form.phone.trim()) &&
  /^\d{6}$/.test(form.code.trim()) &&
  [form.name, form.companyName, form.licenseNo, form.legalPersonName].every((one) => one.trim()) &&
  /^\d{17}[\dX]$/i.test(form.legalPersonIdCard.trim())

/** Why the grant cannot be sent yet; nothing when it can. */
export function grantObstacle(form: GrantForm) {
  if (!isComplete(form.region)) return '地区未选满当前授权类型要求的层级'
  return isValid(form) ? undefined : '请补全账号信息、企业实名信息与授权验证码'
}

export const grantBody = ({ type, region, password, ...texts }: GrantForm) => ({
  ...Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text.trim()])),
  password,
  provinceName: region?.provinceName,
  provinceCode: region?.provinceCode,
  cityName: region?.cityName,
  cityCode: region?.cityCode,
  grantType: type.key,
})
