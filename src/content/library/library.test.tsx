import { browseHistory } from '@backend/content/interactions'
import { arriveAt, failRead, gone, press, retry, see, seeFailure, told } from '@test/gestures'
import { renderApp } from '@test/render-app'
import { fireEvent, screen, waitFor } from 'expo-router/testing-library'
import { FlatList } from 'react-native'
import { priceLabel } from './price-label'

const login = { role: 'family', phone: '13800000001' } as const
const HISTORY = '/api/v1/family/history'

test.each([
  ['article', 'once', 5, '资讯'],
  ['video', 'free', 50, '免费'],
  ['video', 'once', null, '免费'],
  ['video', 'once', 99, '¥99'],
  ['video', 'subscription', 0, '会员专享'],
  ['video', 'trial', '12.50', '¥12.50'],
])('a row of %s, %s, %s is labelled %s', (content_type, price_mode, price, label) => {
  expect(priceLabel({ content_type, price_mode, price })).toBe(label)
})

test.each([false, true])('no row is skipped after a removal (reload fails: %s)', async (fails) => {
  const backend = await renderApp('/family/history', {
    login,
    before: ({ transact }) =>
      transact((db) => {
        const { id: _, ...seen } = db(browseHistory).get(1)!
        for (let at = 0; at < 23; at++) {
          db(browseHistory).insert({ ...seen, content_id: 100 + at, title: `旧文${at}`, at })
        }
      }),
  })
  const rows = () => screen.UNSAFE_getByType(FlatList).props.data
  await see('旧文22')
  if (fails) failRead(backend, HISTORY)
  fireEvent.press(screen.getAllByRole('button', { name: '删除' })[2]!)
  await told('删除「旧文22」的浏览记录？', '删除')
  await gone('旧文22')
  // The first press meets the reload under way, or its failure.
  await waitFor(
    () => {
      const more = screen.queryByRole('button', { name: '加载更多' })
      if (more) fireEvent.press(more)
      expect(rows()).toHaveLength(24)
    },
    { interval: 500 },
  )

  await press('清空')
  await told('清空记录', '清空')
  await press('去看看')
  await arriveAt('/family/article-list')
})

test('favourites that cannot be read are not shown as none', async () => {
  await renderApp('/family/favorites', {
    login,
    before: (backend) => failRead(backend, '/api/v1/articles/favorites'),
  })
  await seeFailure()
  await retry()
  await press('取消收藏')
  await told(/^确定取消收藏「卧床老人/, '取消收藏')
  await gone(/^卧床老人/)
  await press(/^浴室里/)
  await arriveAt('/family/article')
})

test('the help opens one answer at a time', async () => {
  await renderApp('/family/help')
  await see(/完成支付即可/)
  await press('如何联系人工客服？')
  await see(/转人工/)
  await gone(/完成支付即可/)
})
