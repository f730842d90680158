import type { Hospital } from './hospitals'

const licence = (cert_no_masked: string, valid_until: string | null = null) => ({
  cert_type: '医疗机构执业许可证',
  cert_no_masked,
  valid_until,
  status: '已核验',
})

const nursing = (cert_no_masked: string, valid_until: string) => ({
  cert_type: '互联网+护理服务备案',
  cert_no_masked,
  valid_until: `${valid_until}T23:59:59+08:00`,
  status: '已核验',
})

export const sampleHospitals: Omit<Hospital, 'id'>[] = [
  {
    name: '锦江区人民医院',
    level: '二级甲等',
    address: '锦江区书院西街66号',
    ...{ cityId: 1, regionId: 510104, lat: 30.6618, lng: 104.0853 },
    canDispatch: true,
    certs: [licence('PDY3****0104'), nursing('川护网****0021', '2028-06-30')],
    isQualified: true,
  },
  {
    name: '武侯区人民医院',
    level: '三级乙等',
    address: '武侯区洗面桥街16号',
    ...{ cityId: 1, regionId: 510107, lat: 30.6411, lng: 104.0563 },
    canDispatch: true,
    certs: [licence('PDY3****0107'), nursing('川护网****0035', '2027-12-31')],
    isQualified: true,
  },
  {
    name: '青羊区中医医院',
    level: '二级甲等',
    address: '青羊区青华路31号',
    ...{ cityId: 1, regionId: 510105, lat: 30.6611, lng: 104.0342 },
    canDispatch: false,
    certs: [licence('PDY3****0105', '2029-03-31T23:59:59+08:00')],
    isQualified: true,
  },
  {
    name: '成华区第二人民医院',
    level: '二级乙等',
    address: '成华区双桥路180号',
    ...{ cityId: 1, regionId: 510108, lat: 30.6509, lng: 104.1104 },
    canDispatch: true,
    certs: [],
    isQualified: false,
  },
  {
    name: '江北区中医医院',
    level: '三级乙等',
    address: '江北区建新南路5号',
    ...{ cityId: 2, regionId: 500105, lat: 29.5683, lng: 106.5378 },
    canDispatch: true,
    certs: [licence('PDY5****0105'), nursing('渝护网****0008', '2028-03-31')],
    isQualified: true,
  },
  {
    name: '渝中区人民医院',
    level: '二级甲等',
    address: '渝中区长江支路40号',
    ...{ cityId: 2, regionId: 500103, lat: 29.5449, lng: 106.5161 },
    canDispatch: false,
    certs: [licence('PDY5****0103')],
    isQualified: true,
  },
]
