import { clientOf } from '@backend/client'
import {
  arriveAt,
  choose,
  failRead,
  gone,
  press,
  pressText,
  pressTwice,
  retry,
  see,
  seeFailure,
  told,
  type,
} from '@test/gestures'
import { phoneFile } from '@test/phone'
import { renderApp, renderConsole } from '@test/render-app'
import { getDocumentAsync } from 'expo-document-picker'
import { screen, waitFor } from 'expo-router/testing-library'
import { formOfStaff, staffBody, staffErrors } from './staff-form'

jest.mock('expo-document-picker', () => ({ getDocumentAsync: jest.fn() }))

const FAMILY = { role: 'family', phone: '13800000001' } as const
const BLANK = formOfStaff({ name: '张姐', cityId: 1 })

test.each([
  [
    { serviceItemsText: ' 保洁, 擦窗，收纳\n做饭、、' },
    { serviceItems: ['保洁', '擦窗', '收纳', '做饭'] },
  ],
  [{ certsText: '证、'.repeat(25) }, { certs: Array(20).fill('证') }],
  [{ sort: '第一' }, { years: 0, rating: null, ordersDone: null, sort: 0 }],
  [
    { rating: '0', ordersDone: '0' },
    { rating: 0, ordersDone: 0 },
  ],
])('%j is saved as %j', (typed, body) => {
  expect(staffBody({ ...BLANK, ...typed })).toMatchObject(body)
})

test.each([
  [{ years: '5年' }, false, '从业年限请填写数字'],
  [{ ordersDone: '12o' }, false, '完成单量请填写数字'],
  [{ cityId: null }, false, '请选择归属城市'],
  [{ cityId: null }, true, '当前账号城市信息缺失'],
])('%j stops the save', (typed, hasOwnCity, error) => {
  expect(Object.values(staffErrors({ ...BLANK, ...typed }, hasOwnCity))).toContain(error)
})

test('成都 adds a housekeeper: its families see her, an hour later too, and 重庆 does not', async () => {
  const backend = await renderConsole('/branch/hk-staff', 'chengdu')
  await see('刘素芳')
  expect(screen.queryByText('向红英')).toBeNull()
  await press('新增人员')
  await press('保存')
  await told('请填写姓名')
  type(/^姓名/, '张玉兰')

  const uri = phoneFile('a.png', new Uint8Array([137, 80, 78, 71, 13, 10, 26, 10, 0, 0, 0, 0]))
  const assets = [{ uri, name: 'a.png', mimeType: 'image/png', lastModified: 0 }]
  jest.mocked(getDocumentAsync).mockResolvedValue({ canceled: false, assets })
  const uploads = () => backend.levers.records('stored_files').length
  const before = uploads()
  await press('上传头像')
  await waitFor(() => expect(uploads()).toBe(before + 1))
  await press('添加')
  await screen.findByRole('button', { name: /^移除相册/ })

  type(/^评分/, '4,8')
  await press('保存')
  await told('评分请填写数字')
  type(/^评分/, '48')
  await press('保存')
  await told('评分需在 0 到 5 之间')
  type(/^评分/, '4.6')
  await press(/^选择关联服务项/)
  await choose('住家保姆介绍')
  await press('保存')
  await told(/^「住家保姆介绍」仅支持咨询/)
  await press(/^选择关联服务项/)
  await choose('玻璃清洗')
  await pressTwice('保存')
  await see('评分 4.6 · 单量 —')
  expect(screen.getAllByText('张玉兰')).toHaveLength(1)

  const listOf = async (city: number) =>
    (await clientOf(backend, FAMILY)('GET', `/api/v1/housekeeping/staff?city_id=${city}`)).body
  const [{ avatar, photos }] = await listOf(1)
  backend.levers.advanceClock(3_600_000)
  for (const address of [avatar, photos[0]]) {
    expect((await backend.fetch(new Request(address))).status).toBe(200)
  }
  expect(await listOf(2)).toMatchObject([{ name: '向红英' }])

  screen.unmount()
  await renderApp('/family/hk-staff', { backend, login: FAMILY })
  await pressText('张玉兰')
  await see('综合评分')
  expect(screen.getAllByText('资料录入')).toHaveLength(1)
  await press('预约TA')
  await arriveAt('/family/hk-booking')
})

test('a record that is saved keeps what was not touched, also when the items cannot be read', async () => {
  const backend = await renderConsole('/admin/hk-staff', 'hq', {
    before: (it) => failRead(it, '/api/v1/admin/hk/staff'),
  })
  await retry()
  await see('已下架')
  const before = backend.levers.records('hk_staff').at(-1)
  failRead(backend, '/api/v1/housekeeping/items')
  await press('编辑')
  await seeFailure()
  await press(/^选择归属城市/)
  await choose('成都')
  await press('保存')
  await gone('编辑家政服务人员')
  expect(backend.levers.records('hk_staff').at(-1)).toEqual({ ...before, city_id: 1 })
})

test('an inspection only looks', async () => {
  await renderConsole('/branch/hk-staff?inspect=1', 'hq')
  await see('刘素芳')
  expect(screen.queryAllByRole('button', { name: /^(新增人员|编辑)$/ })).toEqual([])
})
