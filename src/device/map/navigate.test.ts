import { Linking } from 'react-native'
import { getDialogState } from '@/core/dialogs/dialog-bus'
import { navigateToTencentMap } from './navigate'

const canOpen = jest.spyOn(Linking, 'canOpenURL')
const open = jest.spyOn(Linking, 'openURL')
beforeEach(() => {
  canOpen.mockReset().mockResolvedValue(true)
  open.mockReset().mockResolvedValue(true)
})

const HOME = { name: '王秀英 & 家', lat: 29.56301, lng: 106.5 }
const TO_HOME = `&to=${encodeURIComponent(HOME.name)}&tocoord=29.56301,106.5`
const WEB = 'https://apis.map.qq.com/uri/v1/routeplan?type=drive'

test('the map app plans the drive; without it the web page does', async () => {
  await navigateToTencentMap(HOME)
  const from = encodeURIComponent('我的位置')
  expect(open).toHaveBeenLastCalledWith(
    `qqmap://map/routeplan?type=drive&from=${from}${TO_HOME}&policy=1&referer=`,
  )
  canOpen.mockResolvedValue(false)
  await navigateToTencentMap(HOME)
  expect(open).toHaveBeenLastCalledWith(`${WEB}${TO_HOME}&referer=`)

  const onFail = jest.fn()
  open.mockRejectedValue(new Error('no browser'))
  await navigateToTencentMap({ ...HOME, onFail })
  expect(onFail).toHaveBeenCalledTimes(1)
})

test('a place without coordinates is looked for by name, or not at all', async () => {
  canOpen.mockResolvedValue(false)
  await navigateToTencentMap({ name: '', lat: 0, lng: 0, allowTextSearch: true })
  expect(open).toHaveBeenLastCalledWith(`${WEB}&to=${encodeURIComponent('目的地')}&referer=`)

  open.mockClear()
  await navigateToTencentMap({ name: '王秀英', lat: null, lng: 106.5 })
  expect(getDialogState()).toMatchObject({ title: '提示', content: '坐标缺失，无法发起导航' })
  await navigateToTencentMap({ lat: 0, lng: 0, noCoordMessage: '该老人坐标缺失' })
  expect(getDialogState()).toMatchObject({ content: '该老人坐标缺失' })
  expect(open).not.toHaveBeenCalled()
})

test('an app that does not open is reported', async () => {
  open.mockRejectedValue(new Error('refused'))
  await navigateToTencentMap(HOME)
  expect(getDialogState()).toMatchObject({
    title: '导航失败',
    content: '未能调起腾讯地图，请确认手机已安装',
  })
})
