import type { Account } from '../core/auth'
import { hashIdentity } from './identity'

export const SAMPLE_PASSWORD = 'Qinghe2026'

/** What the one console account with `needCard` has on record. */
export const SAMPLE_IDENTITY = { name: '程慧', idCardNo: '51019919880101302X' }

const granted = (codes: string) => Object.fromEntries(codes.split(' ').map((code) => [code, true]))

const CITY_RIGHTS =
  'order.view order.dispatch review.view review.approve quality.view qc.view finance.view ' +
  'mall.view content.publish coupon.view coupon.issue staff.view staff.manage cs.chat'

const HQ_RIGHTS =
  `${CITY_RIGHTS} finance.settle finance.payout finance.refund_approve finance.withdraw_approve ` +
  'finance.owner_approve finance.balance_adjust pay.config.view mall.edit mall.city_price ' +
  'staff.grant cs.hq_manage'

const HOSPITAL_RIGHTS =
  'medical.provider.view medical.staff.view medical.cert.review medical.item.view ' +
  'medical.item.edit medical.assessment.view medical.prescription.view medical.record.view ' +
  'medical.record.export medical.order.view medical.order.dispatch medical.settlement.view ' +
  'medical.risk.view medical.quality.view medical.risk.report'

export const sampleAccounts: Omit<Account, 'id'>[] = [
  {
    role: 'family',
    phone: '13800000001',
    profile: { nickname: '晓雯', realName: '林晓雯', idVerified: true },
  },
  {
    role: 'family',
    phone: '13800000002',
    profile: { nickname: '老周', realName: '周建国', idVerified: false },
  },
  {
    role: 'caregiver',
    phone: '13800000101',
    profile: { nickname: '王秀兰', realName: '王秀兰', status: 'approved', idVerified: true },
  },
  {
    role: 'caregiver',
    phone: '13800000102',
    profile: { nickname: '陈立', realName: '陈立', status: 'pending', idVerified: false },
  },
  {
    role: 'admin',
    phone: '13800000201',
    username: 'hq',
    profile: {
      name: '何静',
      adminRole: 'super_admin',
      accountType: 'super_admin',
      roleScope: 'hq',
      permissionCodes: granted(`${HQ_RIGHTS} ${HOSPITAL_RIGHTS}`),
      org: { id: 1, name: '晴禾乐居总部', level: 'hq' },
    },
  },
  {
    role: 'admin',
    phone: '13800000202',
    username: 'chengdu',
    profile: {
      name: '罗成',
      adminRole: 'city_manager',
      accountType: 'region_master',
      roleScope: 'city',
      permissionCodes: granted(CITY_RIGHTS),
      org: { id: 2, name: '成都分公司', level: 'city' },
      region: { city: '成都市', regionName: '成都' },
    },
  },
  {
    role: 'admin',
    phone: '13800000203',
    username: 'hospital',
    profile: {
      name: '苏医生',
      adminRole: 'hospital_admin',
      accountType: 'hospital',
      roleScope: 'hospital',
      permissionCodes: granted(HOSPITAL_RIGHTS),
      org: { id: 3, name: '锦江康复医院', level: 'hospital' },
    },
  },
  {
    role: 'admin',
    phone: '13800000204',
    username: 'chengdu-finance',
    needCard: true,
    identityHash: hashIdentity(SAMPLE_IDENTITY.name, SAMPLE_IDENTITY.idCardNo),
    profile: {
      name: SAMPLE_IDENTITY.name,
      adminRole: 'city_finance',
      accountType: 'region_staff',
      roleScope: 'city',
      permissionCodes: granted('order.view finance.view'),
      org: { id: 2, name: '成都分公司', level: 'city' },
      region: { city: '成都市', regionName: '成都' },
    },
  },
  {
    role: 'caregiver',
    phone: '13800000103',
    profile: { nickname: '李桂香', realName: '李桂香', status: 'approved', idVerified: true },
  },
  {
    role: 'caregiver',
    phone: '13800000104',
    profile: { nickname: '赵敏华', realName: '赵敏华', status: 'approved', idVerified: true },
  },
]

/** What to type into each login page. */
export const SAMPLE_LOGINS = sampleAccounts.map(({ role, phone, username, profile }) => ({
  role,
  name: profile.name ?? profile.realName,
  account: username ?? phone,
  password: SAMPLE_PASSWORD,
}))
