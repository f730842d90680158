import { failRead, gone, pass, press, see, seeFailure, textIn, told, type } from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { screen } from '@testing-library/react-native'

const PATH = '/api/v1/admin/config/image'
const TEST = '测试连接（真实生成一张）'
const BATCH = '单批张数（1~20）'

test('a slow test succeeds, keeps the edits, and is not undone by a failed reload', async () => {
  const backend = await renderConsole('/admin/ai-config')
  await see('生图模型')
  type(BATCH, '2x5')
  backend.levers.planFault({ path: `${PATH}/test`, delay: 15_000 })
  await press(TEST)
  await pass(15_000)
  await see('最近生图测试：生图成功')
  await see('生图额度状态：正常')
  expect(textIn(BATCH)).toBe('25')
  await press('保存生图配置')
  await told(/^单批张数 须为 1 到 20/)

  backend.levers.failConnection({ service: 'image', status: 'quota_exhausted' })
  failRead(backend, PATH, 2)
  await press(TEST)
  await seeFailure()
  await see('最近生图测试：额度耗尽')
  expect(screen.queryByText(/调用异常/)).toBeNull()
})

test('a batch is followed until its pictures are there', async () => {
  const { levers } = await renderConsole('/admin/ai-config')
  await see(/^暂无素材/)
  type('生成张数', '20')
  await press('立即批量生成 20 张')
  await see(/^生成中 \d+\/20$/)
  levers.advanceClock(60_000)
  await pass(3000)
  await see(/^总数 20 张 · 场景 4 类 · 最近生成 /)
  await gone(/^批量生图在后台/)
})
