import type { Account } from '../core/auth'
import { HQ_ORG } from '../core/orgs'
import { listOf } from '../core/permissions'
import { hashIdentity } from './identity'

export const SAMPLE_PASSWORD = 'Qinghe2026'

/** What the one console account with `needCard` has on record. */
export const SAMPLE_IDENTITY = { name: '程慧', idCardNo: '51019919880101302X' }

const atHq = (name: string, adminRole: string) => ({
  name,
  adminRole,
  roleScope: 'hq',
  org: HQ_ORG,
})

const hospitalOrg = (id: number, name: string) => ({ id, name, level: 'hospital' })

const atHospital = (name: string, adminRole: string, orgId: number, orgName: string) => ({
  name,
  adminRole,
  accountType: 'hospital',
  roleScope: 'hospital',
  org: hospitalOrg(orgId, orgName),
})

const ORDERS = { 'order.view': true }

const CITY_IDS = { 成都: 1, 重庆: 2 }

/** The id of a city's organisation is the city's own: screens send the one as the other. */
const inCity = (city: keyof typeof CITY_IDS, name: string, adminRole: string) => ({
  regionId: CITY_IDS[city],
  profile: {
    name,
    adminRole,
    accountType: adminRole === 'city_manager' ? 'region_master' : 'region_staff',
    roleScope: 'city',
    org: { id: CITY_IDS[city], name: `${city}分公司`, level: 'city' },
    region: { city: `${city}市`, regionName: city },
  },
})

/** A console account without a list of its own has its role's. */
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
    profile: { ...atHq('何静', 'hq_admin'), accountType: 'super_admin' },
  },
  {
    role: 'admin',
    phone: '13800000202',
    username: 'chengdu',
    ...inCity('成都', '罗成', 'city_manager'),
  },
  {
    role: 'admin',
    phone: '13800000203',
    username: 'hospital',
    profile: atHospital('苏医生', 'hospital_admin', 3, '锦江区人民医院'),
  },
  {
    role: 'admin',
    phone: '13800000204',
    username: 'chengdu-finance',
    needCard: true,
    identityHash: hashIdentity(SAMPLE_IDENTITY.name, SAMPLE_IDENTITY.idCardNo),
    permissions: listOf('city_finance', ORDERS),
    ...inCity('成都', SAMPLE_IDENTITY.name, 'city_finance'),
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
    ...inCity('重庆', '唐渝', 'city_manager'),
  },
  {
    role: 'admin',
    phone: '13800000206',
    username: 'chengdu-dispatch',
    permissions: listOf('dispatcher', { ...ORDERS, 'order.dispatch': true }),
    ...inCity('成都', '许悦', 'dispatcher'),
  },
  {
    role: 'admin',
    phone: '13800000207',
    username: 'hq-ops',
    profile: atHq('方圆', 'hq_ops'),
  },
  {
    role: 'admin',
    phone: '13800000208',
    username: 'hq-cs',
    permissions: listOf('hq_cs', { 'cs.hq_manage': false }),
    profile: atHq('夏晴', 'hq_cs'),
  },
  { role: 'caregiver', phone: '13800000111', profile: { status: 'none', idVerified: false } },
  {
    role: 'caregiver',
    phone: '13800000112',
    profile: { nickname: '孙玉梅', realName: '孙玉梅', status: 'pending', idVerified: true },
  },
  {
    role: 'admin',
    phone: '13800000200',
    username: 'admin',
    isBuiltin: true,
    profile: atHq('平台管理员', 'hq_admin'),
  },
  {
    role: 'admin',
    phone: '13800000209',
    username: 'hq-finance',
    profile: atHq('钱敏', 'hq_finance'),
  },
  { role: 'admin', phone: '13800000210', username: 'hq-qc', profile: atHq('严正', 'hq_qc') },
  { role: 'admin', phone: '13800000271', username: 'cashier', profile: atHq('金楠', 'cashier') },
  {
    role: 'admin',
    phone: '13800000272',
    username: 'chongqing-finance',
    permissions: listOf('city_finance', ORDERS),
    ...inCity('重庆', '江岚', 'city_finance'),
  },
  {
    role: 'admin',
    phone: '13800000231',
    username: 'hospital-nurse',
    profile: atHospital('周敏', 'hospital_nurse', 3, '锦江区人民医院'),
  },
  {
    role: 'admin',
    phone: '13800000232',
    username: 'hospital-wuhou',
    profile: atHospital('蒋医生', 'hospital_admin', 4, '武侯区人民医院'),
  },
  {
    role: 'admin',
    phone: '13800000233',
    username: 'hq-hospital',
    // Headquarters, helping a hospital that still lacks a certificate.
    profile: { ...atHq('沈澜', 'hq_admin'), org: hospitalOrg(6, '成华区第二人民医院') },
  },
  {
    role: 'admin',
    phone: '13800000261',
    username: 'chengdu-cs',
    ...inCity('成都', '周晓棠', 'city_cs'),
  },
  {
    role: 'admin',
    phone: '13800000262',
    username: 'chongqing-cs',
    ...inCity('重庆', '江小渝', 'city_cs'),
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
