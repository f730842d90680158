import { arriveAt, failRead, gone, press, retry, see, told } from '@test/gestures'
import { placePhone } from '@test/phone-position'
import { renderApp } from '@test/render-app'
import { screen } from 'expo-router/testing-library'
import { localStore } from '@/core/storage/local-store'

const login = { role: 'family', phone: '13800000001' } as const
const ELDERS = '/api/v1/family/elders-map'
const NEAR = { latitude: 30.6566, longitude: 104.0787 }

beforeEach(() => localStore.set('perm_notice_location', '1'))

test('without a position the elders show all the same', async () => {
  await renderApp('/family/map', { login, before: (backend) => failRead(backend, ELDERS) })
  await see('未授权定位')
  await see('老人位置加载失败')
  await retry()
  await see('导航到林国栋')
  await press('定位到我的位置')
  await told('定位权限未开启')

  placePhone({ ...NEAR, accuracy: 101 }, 'off')
  await press('定位到我的位置')
  await see('定位精度较低（101 米），建议到开阔处重试')
  await see(/^距我 3\d\d m$/)
  placePhone({ ...NEAR, accuracy: 100 }, 'off')
  await press('重新定位')
  await see('定位（100 米）')
  await gone('重新定位')
})

test('a position from a link goes on to the address form', async () => {
  await renderApp(`/family/map?lat=${NEAR.latitude}&lng=${NEAR.longitude}`, { login })
  await see(/^成都市?$/)
  expect(screen.queryByText(/高精度|定位（/)).toBeNull()
  await press('应用当前位置')
  await arriveAt('/family/addresses')
})

test('the big button follows the chosen elder, who may have no place', async () => {
  const body = [
    { elder_id: 1, elder_name: '林国栋', lat: 30, lng: 104 },
    { elder_id: 2, elder_name: '陈桂芳', lat: null, lng: null },
  ]
  await renderApp('/family/map', {
    login,
    before: ({ levers }) => levers.planFault({ path: ELDERS, status: 200, body }),
  })
  await press('定位陈桂芳')
  await see('导航到陈桂芳')
  await press('导航到老人位置')
  await told('该老人坐标缺失，无法发起导航')
})
