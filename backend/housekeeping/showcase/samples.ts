import type { StaffRecord } from './staff-record'

type Sample = Pick<StaffRecord, 'name' | 'city_id'> & Partial<StaffRecord> & { books?: string }

export const sampleStaff: Sample[] = [
  {
    ...{ name: '刘素芳', city_id: 1, years: 9, rating: 4.9, ordersDone: 326, sort: 1 },
    avatar: '/sample/housekeeper-1.webp',
    photos: ['/sample/housekeeper-1.webp', '/sample/service-cleaning.webp'],
    serviceItems: ['日常保洁', '深度保洁', '擦窗', '收纳整理'],
    serviceArea: '锦江区、武侯区上门保洁',
    intro: '做事细致，熟悉长辈家庭的清洁要点：地面防滑、药品归位、不随意挪动老人常用的物品。',
    certs: ['家政服务员证', '健康证'],
    books: '日常保洁（2小时）',
  },
  {
    ...{ name: '唐小蓉', city_id: 1, years: 5, rating: 4.8, ordersDone: 152, sort: 2 },
    avatar: '/sample/housekeeper-2.webp',
    serviceItems: ['油烟机清洗', '空调清洗'],
    serviceArea: '青羊区、金牛区',
    intro: '自带拆洗工具，完工后试机并清理现场。',
    certs: ['健康证'],
    books: '油烟机清洗',
  },
  {
    ...{ name: '吴碧华', city_id: 1, years: 12, sort: 3 },
    avatar: '/sample/housekeeper-3.webp',
    serviceItems: ['住家保姆', '家常菜'],
    serviceArea: '成都主城区',
    intro: '长期住家照顾长辈，会做清淡软烂的家常菜。需先与管家沟通档期。',
  },
  { name: '曾玉琼', city_id: 1, serviceItems: ['日常保洁'], status: 'off', sort: 4 },
  {
    ...{ name: '向红英', city_id: 2, years: 7, rating: 4.7, ordersDone: 208, sort: 1 },
    serviceItems: ['深度保洁', '日常保洁'],
    serviceArea: '渝中区、江北区',
    certs: ['家政服务员证', '健康证'],
    books: '深度保洁（4小时）',
  },
]
