import type { ApplicationRecord, WorkerRecord } from './records'

const RONGCHENG = {
  company_name: '蓉城好阿姨家政',
  contact_name: '周敏',
  contact_phone: '02885550161',
}

export const sampleProviders = [
  RONGCHENG,
  { company_name: '山城洁家服务', contact_name: '谭勇', contact_phone: '02363550172' },
]

/** The one item that only the first provider's housekeepers take. */
export const BOUND_SAMPLE = '衣物洗烫'

type SampleApplication = Omit<ApplicationRecord, 'id' | 'created_at'> & { daysAgo: number }

export const sampleApplications: SampleApplication[] = [
  {
    ...RONGCHENG,
    intro: '深耕成都主城区八年，主营日常保洁与衣物洗护。',
    status: 'approved',
    daysAgo: 46,
  },
  {
    company_name: '顺达货运服务部',
    contact_name: '冯顺',
    contact_phone: '02885550183',
    intro: '同城货运与小件搬运。',
    status: 'rejected',
    review_note: '执照经营范围不含家政服务',
    daysAgo: 12,
  },
  {
    company_name: '锦官到家家政',
    contact_name: '何丽',
    contact_phone: '02885550194',
    intro: '在册阿姨 32 人，均持健康证上岗，擅长家电清洗与长者家庭保洁，覆盖锦江区、武侯区。',
    licence: '/sample/licence.webp',
    status: 'pending',
    daysAgo: 1,
  },
]

/** The first three are sample caregivers. */
export const sampleWorkers: Omit<WorkerRecord, 'id'>[] = [
  {
    name: '王秀兰',
    phone: '13800000101',
    provider_id: 0,
    accept_orders: true,
    service_blocks: ['cleaning', 'elder_care'],
    certs: ['养老护理员证', '健康证'],
  },
  {
    name: '李桂香',
    phone: '13800000103',
    provider_id: 1,
    accept_orders: true,
    service_blocks: ['cleaning', 'laundry'],
    certs: ['健康证', '上岗证'],
  },
  {
    name: '赵敏华',
    phone: '13800000104',
    provider_id: 0,
    accept_orders: true,
    service_blocks: ['maternity', 'appliance'],
    certs: ['护士执业证', '健康证'],
  },
  {
    name: '邓春梅',
    phone: '',
    provider_id: 2,
    accept_orders: false,
    service_blocks: ['cleaning'],
    certs: [],
  },
]
