import { accounts } from '@backend/core/auth'
import { ownWords } from '@backend/family/own-words'
import {
  answer,
  arriveAt,
  choose,
  failRead,
  gone,
  pass,
  press,
  retry,
  see,
  seeFailure,
  textIn,
  told,
  type,
} from '@test/gestures'
import { renderApp } from '@test/render-app'
import { screen } from 'expo-router/testing-library'
import { bizAddress, renderBizSummary } from './business-profile'

const login = { role: 'family', phone: '13800000001' } as const
const NICKNAME = '请填写昵称（首页与订单展示用）'

test.each([
  ['登录 / 注册', '/family-login'],
  ['联系客服', '/family/support'],
])('"%s" leads a guest to %s', async (button, path) => {
  await renderApp('/profile')
  await press(button)
  await arriveAt(path)
})

test('the tab counts nothing while it cannot read', async () => {
  await renderApp('/profile', {
    login,
    before: (backend) => failRead(backend, '/api/v1/family/me'),
  })
  await seeFailure()
  await see('13800000001')
  expect(screen.queryByText('进行中订单')).toBeNull()
  await retry()
  await press('老人档案，2')
  await arriveAt('/family/elders')
})

test('the basic profile keeps what is typed, and an emptied field its value', async () => {
  await renderApp('/family/my-profiles', {
    login,
    before: (backend) => failRead(backend, '/api/v1/family/basic-profile'),
  })
  await seeFailure()
  expect(screen.queryByText('保存修改')).toBeNull()
  await retry()
  await see('服务地址 2 个')
  type(NICKNAME, ' 雯雯 ')
  type('姓名', ' ')
  await choose('子女')
  await press('老人照护', 'tab')
  await see('170cm/65kg · 护理 半失能 · 需搀扶')
  await press('母婴服务', 'tab')
  await see('母婴服务档案未创建')
  await press('基础信息', 'tab')
  await press('保存修改')
  await told('保存成功')
  await screen.findByDisplayValue('雯雯')
  expect(textIn('姓名')).toBe('林晓雯')
  expect(screen.getByRole('radio', { name: '子女' })).toBeChecked()

  type(NICKNAME, '')
  await press('保存修改')
  await told('保存成功')
  expect(textIn(NICKNAME)).toBe('雯雯')
})

test('a stored text beyond the limit bars no other change', async () => {
  const long = '长'.repeat(31)
  const backend = await renderApp('/family/my-profiles', {
    login,
    before: ({ transact }) =>
      transact((db) => {
        const { id, profile } = db(accounts).find({ role: 'family', phone: login.phone })!
        db(accounts).update(id, { profile: { ...profile, nickname: long } })
        db(ownWords).insert({ accountId: id, signature: long })
      }),
  })
  await screen.findByDisplayValue(long)
  await choose('子女')
  await press('保存修改')
  await told('保存成功')

  await renderApp('/family/profile-edit', { login, backend })
  await press(`名字，${long}`)
  type('名字', '晓雯')
  await press('保存')
  await screen.findByRole('button', { name: '名字，晓雯' })
})

test('each row of the own details is saved by itself', async () => {
  const { levers } = await renderApp('/family/profile-edit', { login })
  await see('138****0001')
  await press('性别，保密')
  await answer('女')
  await see('女')
  // On a slow line the last choice counts, also when it is the first one again.
  levers.planFault({ path: '/api/v1/family/basic-profile', delay: 1000 })
  for (const gender of ['男', '女', '男']) {
    await press('性别，女')
    await answer(gender)
  }
  await pass(3000)
  await see('男')

  await press('签名，未填写')
  type('签名', '长'.repeat(31))
  await press('保存')
  await told('签名最多 30 字')
  type('签名', '平安就好')
  levers.planFault({ path: '/api/v1/family/basic-profile', status: 400, body: { error: '不可用' } })
  await press('保存')
  await told('不可用')
  await press('保存')
  await see('平安就好')

  // What is saved has been read again, so that no later answer puts the name right.
  await pass(1000)
  await press('名字，晓雯')
  type('名字', '')
  await press('保存')
  await gone('修改名字')
  await pass(1000)
  expect(screen.getByRole('button', { name: '名字，晓雯' })).toBeOnTheScreen()
})

test.each([
  [
    'housekeeping',
    {
      houseType: 'villa',
      area: 120,
      floorCount: 0,
      hasElevator: 'yes',
      timePreference: 'flexible',
    },
    '别墅 · 120㎡ · 0 层 · 有电梯 · 偏好随时',
  ],
  ['housekeeping', { houseType: '平房', area: 0, hasPet: 'yes' }, '平房 · 有宠物'],
  [
    'maternity',
    { momName: '小林', babyStage: 'born', babyGender: 'girl' },
    '宝妈 小林 · 已生产 · 女宝',
  ],
  ['repair_move', { description: '修'.repeat(50) }, '修'.repeat(40)],
  ['maternity', null, ''],
] as const)('a profile of %s sums up %j', (kind, payload, summary) => {
  expect(renderBizSummary(kind, { id: 1, payload })).toBe(summary)
})

test('a profile’s address names a city once', () => {
  const address = { id: 1, province: '重庆市', city: '重庆市', district: '江北区' }
  expect(bizAddress({ ...address, detail: '建新东苑' })).toBe('重庆市江北区 建新东苑')
  expect(bizAddress(address)).toBe('未关联地址')
})
