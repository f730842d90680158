import type { FormErrors } from '@/core/form/use-form'
import { type AdminAccount, PHONE, USERNAME } from '../admin-account'
import type { SubBackendPreset } from './presets'

export const EMPTY_OPENING = { username: '', password: '', phone: '' }
type Opening = typeof EMPTY_OPENING

export const openingErrors = ({ username, password, phone }: Opening): FormErrors<Opening> => ({
  username: USERNAME.test(username.trim()) ? undefined : '用户名需为4-20位字母/数字/下划线',
  password: password.length >= 6 ? undefined : '密码至少6位',
  phone: PHONE.test(phone.trim()) ? undefined : '请输入11位账号绑定手机号',
})

export const openingBody = (grant: AdminAccount, preset: SubBackendPreset, form: Opening) => ({
  username: form.username.trim(),
  password: form.password,
  name: (grant.org_name || grant.region_name || grant.name) + preset.label,
  role: preset.role,
  phone: form.phone.trim(),
  regionId: grant.region_id ?? undefined,
  permissions: preset.perms,
})

export function grantLine({ org_name, region_name, region_id, username }: AdminAccount) {
  const region = `区域#${region_id ?? '—'}${region_name ? ` ${region_name}` : ''}`
  return `${org_name || region_name || '—'} · ${region} · 主账号 @${username}`
}
