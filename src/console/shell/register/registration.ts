import { isIdCardNo } from '@/auth/identity-check'
import { write } from '@/core/api/request'
import type { FormErrors } from '@/core/form/use-form'
import { isMobile } from '@/core/format/phone-number'
import type { PickedFile } from '@/device/upload/cos-upload'
import { createFormDataFile } from '@/device/upload/form-data-file'

export const NO_REGISTRATION = {
  username: '',
  phone: '',
  password: '',
  repeated: '',
  companyName: '',
  city: '',
  licenseNo: '',
  legalPersonName: '',
  legalPersonIdCard: '',
  photo: null as PickedFile | null,
}

type Registration = typeof NO_REGISTRATION

const PHOTO_LIMIT = 8 * 1024 * 1024

export function registrationErrors(values: Registration): FormErrors<Registration> {
  const { username, password, repeated, legalPersonIdCard, photo } = values
  const unless = (isSound: unknown, error: string) => (isSound ? undefined : error)
  return {
    username: unless(/^\w{4,20}$/.test(username.trim()), '请输入4-20位字母、数字或下划线'),
    phone: unless(isMobile(values.phone.trim()), '请输入11位手机号'),
    password: unless(password.trim().length >= 6, '密码至少6位'),
    repeated: unless(repeated === password, '两次输入的密码不一致'),
    companyName: unless(values.companyName.trim(), '请输入企业名称'),
    city: unless(values.city.trim(), '请输入入驻城市'),
    licenseNo: unless(values.licenseNo.trim(), '请输入营业执照号'),
    legalPersonName: unless(values.legalPersonName.trim(), '请输入法人姓名'),
    legalPersonIdCard: unless(isIdCardNo(legalPersonIdCard), '请输入18位身份证号'),
    photo: photo
      ? unless((photo.size ?? 0) <= PHOTO_LIMIT, '照片不能超过 8MB')
      : '请上传营业执照照片',
  }
}

/** Sends the application, photo included: the applicant has no login to upload it with. */
export async function fileRegistration({ photo, repeated, ...texts }: Registration) {
  const formData = new FormData()
  for (const [name, text] of Object.entries(texts)) formData.append(name, text.trim())
  if (photo) {
    const { uri, name = 'licence.jpg', mimeType = 'image/jpeg' } = photo
    formData.append('file', await createFormDataFile(uri, name, mimeType))
  }
  return write<{ id: number }>('/api/v1/auth/branch-register', {
    formData,
    authToken: null,
    needs: 'id',
  })
}
