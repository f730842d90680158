import type { Org } from '../core/orgs'

export const sampleHospitals: Omit<Org, 'level' | 'parentId'>[] = [
  {
    ...{ id: 3, cityId: 1, code: '510104' },
    name: '锦江区人民医院',
    hospitalLevel: '二甲',
    address: '锦江区书院西街66号',
    position: { lat: 30.6618, lng: 104.0853 },
    provider: { canDispatch: true },
  },
  {
    ...{ id: 4, cityId: 1, code: '510107' },
    name: '武侯区人民医院',
    hospitalLevel: '三甲',
    address: '武侯区洗面桥街16号',
    position: { lat: 30.6411, lng: 104.0563 },
    provider: { canDispatch: true },
  },
  {
    ...{ id: 5, cityId: 1, code: '510105' },
    name: '青羊区中医医院',
    hospitalLevel: '二甲',
    address: '青羊区青华路31号',
    position: { lat: 30.6611, lng: 104.0342 },
    provider: { canDispatch: false },
  },
  {
    ...{ id: 6, cityId: 1, code: '510108' },
    name: '成华区第二人民医院',
    hospitalLevel: '综合',
    address: '成华区双桥路180号',
    position: { lat: 30.6509, lng: 104.1104 },
    provider: { canDispatch: true },
  },
  {
    ...{ id: 7, cityId: 2, code: '500105' },
    name: '江北区中医医院',
    hospitalLevel: '三甲',
    address: '江北区建新南路5号',
    position: { lat: 29.5683, lng: 106.5378 },
    provider: { canDispatch: true },
  },
  {
    ...{ id: 8, cityId: 2, code: '500103' },
    name: '渝中区人民医院',
    hospitalLevel: '二甲',
    address: '渝中区长江支路40号',
    position: { lat: 29.5449, lng: 106.5161 },
    provider: { canDispatch: false },
  },
]
