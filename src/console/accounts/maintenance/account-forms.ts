import type { FormErrors } from '@/core/form/use-form'
import { type AdminAccount, USERNAME } from '../admin-account'

export const NEW_ACCOUNT = {
  username: '',
  password: '',
  name: '',
  role: 'city_ops',
  orgId: 0,
  phone: '',
}
type NewForm = typeof NEW_ACCOUNT

export const newErrors = ({ username, password }: NewForm): FormErrors<NewForm> => ({
  username: USERNAME.test(username.trim()) ? undefined : '用户名需为4-20位字母/数字/下划线',
  password: password.length >= 6 ? undefined : '密码至少6位',
})

export const newBody = ({ username, password, name, role, orgId, phone }: NewForm) => ({
  username: username.trim(),
  password,
  name: name.trim() || username.trim(),
  role,
  orgId: orgId || undefined,
  phone: phone.trim() || undefined,
})

export const editFormOf = ({ name, role, org_id, phone, version }: AdminAccount) => ({
  version,
  name,
  role,
  orgId: org_id ?? 0,
  phone: phone ?? '',
  password: '',
  idCardNo: '',
})

export const editBody = (form: Omit<ReturnType<typeof editFormOf>, 'version'>) => ({
  name: form.name.trim() || undefined,
  role: form.role,
  orgId: form.orgId || undefined,
  password: form.password || undefined,
  phone: form.phone.trim() || undefined,
  idCardNo: form.idCardNo.trim() || undefined,
})

export function passwordErrors({ password }: { password: string }) {
  const isSound = password.trim().length >= 6 && /[a-z]/i.test(password) && /\d/.test(password)
  return { password: isSound ? undefined : '密码需至少 6 位，且同时包含字母和数字' }
}
