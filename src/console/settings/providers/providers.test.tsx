import { clientOf } from '@backend/client'
import {
  choose,
  failRead,
  field,
  press,
  see,
  seeFailure,
  switchTo,
  textIn,
  told,
  type,
} from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { screen, waitFor } from '@testing-library/react-native'
import { searchPlaces } from '@/device/places/place-requests'

const KEY = 'WebService Key（加密存储 · 回显仅后4位）'

test('place search is switched off for the apps, and the untouched key stays', async () => {
  const backend = await renderConsole('/admin/location-settings')
  await switchTo('启用地点检索（周边 / 关键词）', false)
  const mask = textIn(KEY)
  expect(field(KEY).props.secureTextEntry).toBe(true)
  failRead(backend, '/api/v1/admin/config/location', 2)
  await press('保存配置')
  await see('已保存')
  await seeFailure()
  expect(screen.queryByText('保存失败')).toBeNull()
  await expect(
    searchPlaces({ keyword: '医院', region: '' }).catch(({ data }) => data.code),
  ).resolves.toBe('POI_NOT_CONFIGURED')

  type(KEY, 'unsaved')
  expect(field(KEY).props.secureTextEntry).toBe(false)
  await press('测试连通性')
  await told(/^逆地址解析：成功：Key 可用，逆地址解析正常\s地点检索：未开通：/)
  await see('未开通（请开通「地点检索 PlaceSearch」）')
  await waitFor(() => expect(textIn(KEY)).toBe(mask))
})

test('recognition: credentials are stored and cleared, a probe is kept, refusals are counted', async () => {
  const backend = await renderConsole('/admin/ocr-settings')
  await see('未探测')
  await see('近 7 日暂无失败调用')
  await choose('腾讯云 OCR')
  type('SecretId', ' the-id-1111 ')
  type('SecretKey', 'the-key-2222')
  await press('保存配置')
  await see('已保存')
  await waitFor(() => expect(textIn('SecretId')).toBe('****1111'))

  backend.levers.failConnection({ service: 'recognition', status: 'quota_exhausted' })
  await clientOf(backend, { role: 'family', phone: '13800000001' })(
    'POST',
    '/api/v1/family/id-card/ocr',
  )
  await press('重新探测')
  await told(/^额度不足：.*\s错误摘要：/)
  await see('充值后无需改配置，探测一次即恢复')
  await see('失败（额度已用尽）')
  await choose('近 30 日')
  await see('1 次（成 0 / 败 1）')

  type('SecretKey', '')
  await press('保存配置')
  await see('已保存')
  await see('未探测')
  await press('测试连通性')
  await told('未配置：请先填写并保存识别服务凭证')
  expect([textIn('SecretId'), textIn('SecretKey')]).toEqual(['****1111', ''])
})
