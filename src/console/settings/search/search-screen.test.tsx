import {
  failRead,
  field,
  press,
  pressReturn,
  retry,
  see,
  seeFailure,
  textIn,
  type,
} from '@test/gestures'
import { renderApp, renderConsole } from '@test/render-app'
import { screen, waitFor } from '@testing-library/react-native'

const SEARCH = '搜索服务、套餐、活动、商品'

test('a synonym lets families find a service and is counted, until it is blocked', async () => {
  const backend = await renderConsole('/admin/search')
  async function searchAsFamily(finds: string) {
    screen.unmount()
    await renderApp('/family/search', { backend })
    await see('热门搜索')
    type(SEARCH, '泡澡')
    await pressReturn(SEARCH)
    await see(finds)
  }

  await see(/^暂无搜索数据/)
  await see('保存同义词映射')
  type('屏蔽关键词', '未保存')
  type('同义词映射', `${textIn('同义词映射')}\n泡澡=助浴`)
  await press('保存同义词映射')
  await see('同义词映射已更新，家属端搜索约 3 秒内生效')
  await waitFor(() => expect(textIn('屏蔽关键词')).toBe('博彩\n神药\n代孕'))
  await searchAsFamily('上门助浴')

  screen.unmount()
  await renderConsole('/admin/search', 'hq', { backend })
  await see('泡澡')
  await see('搜索 1')
  await see('保存屏蔽词')
  type('屏蔽关键词', '泡澡')
  await press('保存屏蔽词')
  await see('屏蔽关键词已更新，家属端搜索约 3 秒内生效')
  await searchAsFamily('该搜索词暂不可用')
})

test('operations only look, and see no defaults while the read fails', async () => {
  await renderConsole('/admin/search', 'hq-ops', {
    before: (backend) => failRead(backend, '/api/v1/admin/configs'),
  })
  await seeFailure()
  expect(screen.queryByText('搜索排序权重')).toBeNull()
  await retry()
  await see('搜索排序权重')
  await see('总部专属功能')
  expect(field('热门服务加成').props).toMatchObject({ value: '20', editable: false })
  expect(screen.queryByText(/^保存|搜索数据统计/)).toBeNull()
})
