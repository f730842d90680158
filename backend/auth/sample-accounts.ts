import type { Account } from '../core/auth'
import { hashIdentity } from './identity'

export const SAMPLE_PASSWORD = 'Qinghe2026'

/** What the one console account with `needCard` has on record. */
export const SAMPLE_IDENTITY = { name: '程慧', idCardNo: '51019919880101302X' }

const granted = (codes: string) => Object.fromEntries(codes.split(' ').map((code) => [code, true]))

const OPS_RIGHTS =
  'order.view order.dispatch review.view review.approve mall.view mall.edit mall.city_price ' +
  'content.view content.publish coupon.view coupon.issue staff.view user.view'

const FINANCE_RIGHTS = 'finance.view finance.withdraw_approve finance.refund_approve finance.settle'

const TREASURY_RIGHTS = 'finance.balance_adjust pay.config.view pay.config.edit'

const MANAGER_RIGHTS =
  `${OPS_RIGHTS} ${FINANCE_RIGHTS} quality.view qc.view qc.handle staff.manage staff.grant ` +
  'cs.chat medical.item.view medical.item.edit medical.order.view medical.quality.view ' +
  'medical.finance.view medical.grant'

const HQ_RIGHTS = `${MANAGER_RIGHTS} ${TREASURY_RIGHTS} finance.payout finance.owner_approve cs.hq_manage`

const atHq = (name: string, adminRole: string, codes: string) => ({
  name,
  adminRole,
  roleScope: 'hq',
  permissionCodes: granted(codes),
  org: { id: 1, name: '晴禾乐居总部', level: 'hq' },
})

const CITY_IDS = { 成都: 1, 重庆: 2 }

/** Its organisation's id is the city's: screens send the one as the other. */
const inCity = (city: keyof typeof CITY_IDS, name: string, adminRole: string, codes: string) => ({
  name,
  adminRole,
  accountType: adminRole === 'city_manager' ? 'region_master' : 'region_staff',
  roleScope: 'city',
  permissionCodes: granted(codes),
  org: { id: CITY_IDS[city], name: `${city}分公司`, level: 'city' },
  region: { city: `${city}市`, regionName: city },
})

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
      ...atHq('何静', 'hq_admin', `${HQ_RIGHTS} ${HOSPITAL_RIGHTS}`),
      accountType: 'super_admin',
    },
  },
  {
    role: 'admin',
    phone: '13800000202',
    username: 'chengdu',
    profile: inCity('成都', '罗成', 'city_manager', MANAGER_RIGHTS),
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
    profile: inCity(
      '成都',
      SAMPLE_IDENTITY.name,
      'city_finance',
      `order.view ${FINANCE_RIGHTS} ${TREASURY_RIGHTS}`,
    ),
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
  {
    role: 'admin',
    phone: '13800000205',
    username: 'chongqing',
    profile: inCity('重庆', '唐渝', 'city_manager', MANAGER_RIGHTS),
  },
  {
    role: 'admin',
    phone: '13800000206',
    username: 'chengdu-dispatch',
    profile: inCity('成都', '许悦', 'dispatcher', 'order.view order.dispatch'),
  },
  {
    role: 'admin',
    phone: '13800000207',
    username: 'hq-ops',
    profile: atHq('方圆', 'hq_ops', OPS_RIGHTS),
  },
  {
    role: 'admin',
    phone: '13800000208',
    username: 'hq-cs',
    profile: atHq('夏晴', 'hq_cs', 'cs.chat'),
  },
  { role: 'caregiver', phone: '13800000111', profile: { status: 'none', idVerified: false } },
  {
    role: 'caregiver',
    phone: '13800000112',
    profile: { nickname: '孙玉梅', realName: '孙玉梅', status: 'pending', idVerified: true },
  },
]

/** What to type into each login page. */
export const SAMPLE_LOGINS = sampleAccounts.map(({ role, phone, username, profile }) => ({
  role,
  name: [profile.name ?? profile.realName ?? '新人', profile.org?.name, profile.adminRole]
    .filter(Boolean)
    .join(' · '),
  account: username ?? phone,
  password: SAMPLE_PASSWORD,
}))
