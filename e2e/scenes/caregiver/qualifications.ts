import { type Scene, tap } from '../../screens/scene'

const path = '/caregiver/qualifications'
const wizard = '/caregiver/verify-wizard'
const NEWCOMER = '13800000111'
const REJECTED = '13800000112'

export const scenes: Scene[] = [
  { path },
  { path, note: 'newcomer', as: NEWCOMER },
  { path: `${path}?focus=types`, note: 'rejected certificate', as: REJECTED },
  {
    path,
    note: 'real name',
    as: NEWCOMER,
    stage: (levers) =>
      levers.setCaregiver({
        phone: NEWCOMER,
        idCard: { frontKey: 'front', backKey: 'back', status: 'pending' },
      }),
    steps: tap('下一步：实名认证'),
  },
  { path, note: 'ID card', as: NEWCOMER, steps: tap('去上传') },
  { path, note: 'certificate', as: REJECTED, steps: tap('下一步：上传健康证') },
  { path, note: 'onboarding', as: REJECTED, steps: tap('修改并重新提交入驻资料') },
  {
    path,
    note: 'checklist',
    as: REJECTED,
    steps: (page) => page.getByRole('checkbox', { name: '护理员' }).click(),
  },
  { path: wizard, as: NEWCOMER },
  {
    path: wizard,
    note: 'face',
    as: REJECTED,
    stage: (levers) => levers.setCaregiver({ phone: REJECTED, faceStatus: 'rejected' }),
    steps: tap('开始人脸核验'),
  },
  { path: wizard, note: 'done' },
]

export const redirects = ['/caregiver/verify', '/caregiver/certs', '/caregiver/onboarding']
