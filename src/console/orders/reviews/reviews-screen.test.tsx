import {
  answer,
  choose,
  failRead,
  gone,
  press,
  pressText,
  retry,
  see,
  textIn,
  tick,
  told,
  type,
} from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { screen } from 'expo-router/testing-library'

const REVIEWS = '/api/v1/admin/reviews'
const REPLY = '输入官方回复内容'

async function open(path = '/admin/reviews', as = 'hq', isBusy = false) {
  const backend = await renderConsole(path, as, {
    before: ({ levers }) => isBusy && levers.addBusyDays(undefined),
  })
  await see(/^做工扎实/)
  await press('护理服务评价', 'tab')
  await see(/^护理员：/)
  return backend
}

test('the open review follows each action, and a stored reply is no failure', async () => {
  const backend = await open()
  await press('详情')
  await press('隐藏')
  await press('取消隐藏')
  await gone('已隐藏')

  type(REPLY, '  ')
  await press('提交回复')
  await told('请输入回复内容')
  type(REPLY, ' 谢谢您的肯定 ')
  backend.levers.planFault({ path: `${REVIEWS}/1/reply`, status: 400, body: { error: '忙' } })
  await press('提交回复')
  await told('回复失败')
  await press('关闭')
  await press('详情')
  await see('回复评价')
  expect(textIn(REPLY)).toBe(' 谢谢您的肯定 ')

  failRead(backend, `${REVIEWS}/1`)
  await press('提交回复')
  await see(/^加载失败/)
  expect([textIn(REPLY), screen.queryByText('回复失败')]).toEqual(['', null])
  await retry()
  await see('谢谢您的肯定')

  await press('删除')
  await answer('确认删除')
  await see('该评价已删除，订单已恢复可评价状态')
  await see('暂无评价数据')
  expect(screen.queryByText('评价详情')).toBeNull()
})

test('held reviews are found and decided, one by one or many at once', async () => {
  await open('/admin/reviews', 'hq', true)
  await choose('好评')
  await choose('差评')
  await see('共 4 条 · 已选 0 条')
  await tick('全选')
  await see('共 4 条 · 已选 4 条')
  await choose('差评')
  await see('共 15 条 · 已选 0 条')

  await choose('待审核')
  await see('共 2 条 · 已选 0 条')
  await pressText('护理员让我们加微信，说下次不走平台更便宜。')
  await see('匿名用户')
  await press('驳回')
  await gone('审核通过')
  await press('关闭')
  await choose('待审核')
  await see('共 15 条 · 已选 0 条')
  await tick('全选')
  await press('批量通过')
  await see('已处理 1 条评价')
  await see('共 15 条 · 已选 0 条')
  await see('已驳回')
})

test.each([
  ['/branch/reviews', 'chengdu', '子管理仅可查看，操作需总部权限'],
  ['/branch/reviews?inspect=1', 'hq', '巡检模式下不可编辑'],
])('on %s, %s only reads; a failed read says so', async (path, as, why) => {
  failRead(await open(path, as), '/api/v1/branch/reviews/1')
  await press('详情')
  await retry()
  await see(why)
  expect(screen.queryByText(/^(全选|批量置顶|删除|隐藏|提交回复)$/)).toBeNull()
})
