import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const tab = (name: string) => (page: Page) => page.getByRole('tab', { name }).click()

function complain(levers: Levers) {
  levers.playComplaint({
    order_id: 1,
    type: 'late_early',
    content: '约好八点到，八点四十才来，差点错过父亲的门诊号。',
    status: 'resolved',
    handledByName: '何静',
    acceptedRemark: '已联系护理员核实',
    resultType: 'compensation',
    resolvedRemark: '迟到属实，已补偿 30 元服务券。',
  })
  levers.playComplaint({
    order_id: 3,
    type: 'service_quality',
    content: '洗完澡地面没有擦干，老人差点滑倒。',
    images: ['/sample/service-bath.webp'],
  })
}

const FATHER = '/family/assessments?elderId=1&elderName=林国栋'

export const scenes: Scene[] = [
  { path: '/profile', empty: true },
  { path: '/profile', note: 'guest', as: null },
  { path: '/family/archive', reads: false },
  { path: '/family/service-support', reads: false },
  { path: FATHER },
  { path: FATHER, note: 'form', steps: tap('+ 自评申请') },
  { path: '/family/assessments?elderId=2&elderName=陈桂芳', note: 'none' },
  { path: '/family/care-plans', empty: true },
  { path: '/family/care-plan-detail?id=1' },
  { path: '/family/care-plan-detail?id=2', note: 'waiting' },
  { path: '/family/care-plan-sign?id=2' },
  { path: '/family/member' },
  { path: '/family/my-profiles' },
  { path: '/family/my-profiles', note: 'elders', steps: tab('老人照护') },
  { path: '/family/my-profiles', note: 'housekeeping', steps: tab('家政服务') },
  { path: '/family/my-profiles', note: 'maternity', steps: tab('母婴服务') },
  { path: '/family/profile-edit' },
  { path: '/family/profile-edit', note: 'signature', steps: tap('签名') },
  { path: '/family/contracts', empty: true },
  { path: '/family/contracts', note: 'text', steps: tap('查看协议全文') },
  { path: '/family/complaints', empty: true, stage: complain },
  { path: '/family/map', empty: true },
  { path: '/about' },
]
