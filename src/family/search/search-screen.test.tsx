import { renderApp } from '@test/render-app'
import { act, fireEvent, screen } from '@testing-library/react-native'

const field = () => screen.getByLabelText('搜索服务、套餐、活动、商品')
const type = (text: string) => fireEvent.changeText(field(), text)
const search = (text: string) => {
  type(text)
  fireEvent(field(), 'submitEditing')
}
const pause = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms))

test('a hot word leads to results, and a result to the screen that orders it', async () => {
  const { levers } = await renderApp('/family/search')
  fireEvent.press(await screen.findByText('助浴'))
  await screen.findByText('单项服务')
  expect(field().props.value).toBe('助浴')
  expect(screen.queryByText('热门搜索')).toBeNull()
  fireEvent.press(screen.getByText('上门助浴'))
  expect(screen).toHavePathname('/family/booking')
  await pause(0)
  expect(levers.records('search_keywords')).toMatchObject([{ keyword: '助浴', clicks: 1 }])
})

test('the keyword is cut to 50 characters, a blank one is not searched for', async () => {
  await renderApp('/family/search')
  await screen.findByText('热门搜索')
  search('  ')
  expect(screen.getByText('热门搜索')).toBeOnTheScreen()
  search('康'.repeat(60))
  await screen.findByText(`没有找到「${'康'.repeat(50)}」相关内容`)
  expect(await screen.findByText('热门服务推荐')).toBeOnTheScreen()
  search('助玉')
  await screen.findByText('没找到「助玉」，已为您纠错为「助浴」')
  search('博彩')
  await screen.findByText('该搜索词暂不可用')
  expect(screen.queryByText(/没有找到/)).toBeNull()
})

test('late answers, of searches and of suggestions, change nothing', async () => {
  const { levers } = await renderApp('/family/search')
  await screen.findByText('热门搜索')
  levers.planFault({ path: '/api/v1/search', delay: 150 })
  search('理发')
  search('法律')
  await screen.findByText('老年法律居间对接')
  await pause(200)
  expect(screen.queryByText('上门理发')).toBeNull()

  levers.planFault({ path: '/api/v1/search/suggest', delay: 500 })
  type('足部')
  await pause(350)
  type('口腔')
  await screen.findByText('口腔清洁')
  await pause(300)
  expect(screen.queryByText('足部护理')).toBeNull()
  fireEvent.press(screen.getByText('口腔清洁'))
  await screen.findByText('单项服务')
  await pause(350)
  expect(screen.queryByText('搜索联想')).toBeNull()
})
