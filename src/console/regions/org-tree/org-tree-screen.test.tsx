import { orgs } from '@backend/core/orgs'
import { choose, failRead, press, see, seeField, textIn, tick, told, type } from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { screen } from 'expo-router/testing-library'
import { centerErrors } from './org-forms'

const PATH = '/admin/regions/org-tree'
const HOSPITAL = '坐标：锦江区人民医院'

test.each([
  ['', ' ', undefined],
  ['90', '-180', undefined],
  ['30', '', '纬度与经度需同时填写或同时留空'],
  ['90.5', '104', '纬度需在 -90 ~ 90 之间'],
  ['3o', '104', '纬度需在 -90 ~ 90 之间'],
  ['30', '181', '经度需在 -180 ~ 180 之间'],
])('a centre at "%s", "%s": %s', (lat, lng, error) => {
  expect(Object.values(centerErrors({ lat, lng }))[0]).toBe(error)
})

test('the tree shows what hangs on a root, and a centre can be cleared', async () => {
  await renderConsole(PATH, 'hq', {
    before(backend) {
      backend.transact((db) => {
        db(orgs).insert({ name: '无主片区', level: 'area', parentId: 9999 })
        db(orgs).update(2, { position: { lat: 0, lng: 0 } })
      })
      failRead(backend, '/api/v1/admin/orgs')
    },
  })
  await press('重试')
  await see('加盟')
  expect(screen.queryByText('无主片区')).toBeNull()
  for (const name of ['设坐标：成都市', '坐标：重庆市']) screen.getByLabelText(name)

  await press('中心坐标：春熙路片区')
  await seeField('经度')
  type('经度', '')
  await press('保存坐标')
  await told('纬度与经度需同时填写或同时留空')
  type('纬度', '')
  await press('保存坐标')
  await see('片区中心坐标已更新')
  await see('设中心坐标')
})

test('the address editor erases nothing by a slip, and takes an address before typed numbers', async () => {
  const backend = await renderConsole(PATH)
  const stored = () => backend.transact((db) => db(orgs).get(3))
  await press(HOSPITAL)
  await seeField('城市')
  expect([textIn('城市'), textIn('纬度')]).toEqual(['成都市', '30.6618'])
  type('纬度', '3o.6')
  type('经度', '1o4')
  await press('保存坐标')
  await told('纬度需在 -90 ~ 90 之间')
  type('详细地址', '没有的路1号')
  await press('保存坐标')
  await told(/未能解析该地址/)
  type('详细地址', '成都市武侯区玉林北街7号')
  type('联系电话', '028-8555 0111')
  await choose('二甲')
  await tick('成都')
  await press('保存坐标')
  await see('机构坐标与服务范围已更新')
  expect(stored()).toMatchObject({ position: { lat: 30.6324 }, serviceRegions: [1] })
  expect(stored()?.phone).toBe('028-8555 0111')
  expect(stored()?.hospitalLevel).toBeUndefined()
})

test('stored service regions go back unchanged when the instances cannot be read', async () => {
  const backend = await renderConsole(PATH, 'hq', {
    before(backend) {
      backend.transact((db) => db(orgs).update(3, { serviceRegions: [1, 77] }))
      failRead(backend, '/api/v1/admin/regions')
    },
  })
  await press(HOSPITAL)
  await see(/^加载失败：/)
  await choose('专科')
  await press('保存坐标')
  await see('已保存')
  expect(backend.transact((db) => db(orgs).get(3))).toMatchObject({
    hospitalLevel: '专科',
    serviceRegions: [1, 77],
  })
})
