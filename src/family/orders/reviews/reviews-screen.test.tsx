import { arriveAt, failRead, press, retry, see, seeFailure } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { router } from 'expo-router'
import { act, screen } from 'expo-router/testing-library'

const login = { role: 'family', phone: '13800000001' } as const

test('services wait for a review or have one, also when the platform has hidden it', async () => {
  await renderApp('/family/reviews', {
    login,
    before: ({ levers }) =>
      levers.changeRecord({ name: 'order_reviews', id: 1, changes: { is_hidden: true } }),
  })
  expect(await screen.findByText('上门助浴、修剪指甲')).toBeTruthy()
  expect(screen.queryByText('外出就医陪同')).toBeNull()
  await press('已评价(1)', 'tab')
  expect(screen.getByText('外出就医陪同')).toBeTruthy()
  expect(screen.getByText('护理员：王秀兰')).toBeTruthy()
  await press('查看评价')
  await screen.findByText('该评价已被平台隐藏')
})

test('reviews that could not be read again still divide the orders', async () => {
  const { levers } = await renderApp('/family/reviews', { login })
  await screen.findByRole('tab', { name: '待评价(1)' })
  await press('去评价')
  await arriveAt('/review-edit')
  levers.planFault({ path: '/api/v1/reviews/my', status: 400 })
  levers.playOrder({ id: 4, move: 'arrive' })
  levers.playOrder({ id: 4, move: 'start' })
  levers.playOrder({ id: 4, move: 'end' })
  levers.playOrder({ id: 4, move: 'complete' })
  act(() => router.back())
  await screen.findByRole('tab', { name: '待评价(2)' })
  expect(screen.getByRole('tab', { name: '已评价(1)' })).toBeTruthy()
})

test('a guest sees an empty list, and nothing is asked for', async () => {
  await renderApp('/family/reviews')
  await screen.findByText('暂无待评价的服务')
  expect(screen.getByRole('tab', { name: '待评价' })).toBeTruthy()
})

test('without the reviews no order asks for one', async () => {
  await renderApp('/family/reviews', {
    login,
    before: (backend) => failRead(backend, '/api/v1/reviews/my'),
  })
  await seeFailure()
  expect(screen.queryByText(/去评价|暂无/)).toBeNull()
  await retry()
  await see('待评价(1)')
})
