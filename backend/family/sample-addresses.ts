import type { FamilyAddress } from './addresses'

/** Her parents in 成都 and her husband's mother in 重庆. */
export const sampleAddresses: Omit<FamilyAddress, 'id' | 'accountId'>[] = [
  {
    contact_name: '林国栋',
    contact_phone: '13900001111',
    detail: '锦华苑3号楼2单元501',
    region_code: '510104',
    province: '四川省',
    city: '成都市',
    district: '锦江区',
    area_id: 51010401,
    area_name: '春熙路片区',
    lat: 30.6541,
    lng: 104.0812,
    floor_count: 7,
    has_elevator: 'no',
    parking: 'free',
  },
  {
    contact_name: '陈桂芳',
    contact_phone: '13900002222',
    detail: '建新东苑1栋18-4',
    region_code: '500105',
    province: '重庆市',
    city: '重庆市',
    district: '江北区',
    area_id: 50010501,
    area_name: '观音桥片区',
    lat: 29.5768,
    lng: 106.5391,
    floor_count: 24,
    has_elevator: 'yes',
    parking: 'paid',
  },
]
