import { refuseOtherRegion } from './named-region'

const YUZHONG = ['重庆市', '渝中区']
const JINJIANG = ['四川省', '成都市', '锦江区']

test.each([
  ['成都市锦江区东大街100号', YUZHONG, '成都市锦江区'],
  ['四川省 成都市锦江区东大街100号', YUZHONG, '四川省成都市锦江区'],
  ['成都锦江区东大街100号', YUZHONG, '成都市锦江区'],
  ['重庆市江北区建新东路1号', YUZHONG, '重庆市江北区'],
  ['江北区建新东路1号', YUZHONG, '江北区'],
  ['重庆市渝中区中山路1号', YUZHONG, undefined],
  ['锦江区成都路1号', JINJIANG, undefined],
  ['重庆路1号', JINJIANG, undefined],
  ['朝阳小区3栋', JINJIANG, undefined],
  ['东区3栋2单元501', JINJIANG, undefined],
  ['攀枝花市东区新华街1号', JINJIANG, '攀枝花市东区'],
  ['锦华苑3号楼', JINJIANG, undefined],
])('%s, of %p, names %p', (detail, chosen, other) => {
  const check = () => refuseOtherRegion(detail, chosen, {})
  if (other) expect(check).toThrow(`详细地址写的是「${other}」，所选地区是「${chosen.join('')}」`)
  else check()
  refuseOtherRegion(detail, chosen, { isRegionSure: true })
})
