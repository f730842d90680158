import { clientOf } from '@backend/client'
import { contentComments } from '@backend/content/interactions'
import {
  arriveAt,
  choose,
  failRead,
  gone,
  press,
  retry,
  see,
  seeFailure,
  switchTo,
  told,
  type,
} from '@test/gestures'
import { renderApp, renderConsole } from '@test/render-app'
import { screen, waitFor } from 'expo-router/testing-library'

const LIN = { role: 'family', phone: '13800000001' } as const
const ARTICLE = '/family/article?id=1'

test('a comment waits under "先审后发", and its rejection reaches the author alone', async () => {
  const backend = await renderConsole('/admin/comment-management', 'hq', {
    before: (started) => failRead(started, '/api/v1/admin/comments/config'),
  })
  await arriveAt('/admin/comments')
  await seeFailure()
  expect(screen.queryByRole('switch')).toBeNull()
  await retry()
  await switchTo('先审后发', true)
  await see('评论审核模式：先审后发')

  const thread = '/api/v1/articles/1/comments'
  const posted = await clientOf(backend, LIN)('POST', thread, { body: { content: '翻身垫哪里买' } })
  expect(posted.body.data.status).toBe('pending')
  type('搜索文章标题', '翻身垫')
  await press('搜索')
  await see('共 1 条')
  await press('驳回')
  await press('确认驳回')
  await see('驳回原因：内容不符合社区规范')

  expect((await clientOf(backend)('GET', thread)).body.data.list).toEqual([])
  screen.unmount()
  await renderApp(ARTICLE, { backend, login: LIN })
  await see('未通过审核：内容不符合社区规范')
})

test('an emptied last page leads to the one before', async () => {
  await renderConsole('/admin/comments', 'hq', {
    before: ({ transact }) =>
      transact((db) => {
        for (let at = 1; at <= 21; at++) {
          const place = {
            content_type: 'article',
            content_id: 1,
            root_id: 0,
            accountId: 1,
          } as const
          db(contentComments).insert({ ...place, content: `留言 ${at}`, status: 'pending', at })
        }
      }),
  })
  await choose('待审核')
  type('搜索文章标题', '留言')
  await press('搜索')
  await see('共 21 条')
  await press('下一页')
  await see('留言 1')
  await press('通过')
  await see('留言 21')
  await gone('下一页')
})

test('a removal lowers the counter once; a city keeps to its own articles and leaves the mode', async () => {
  const backend = await renderConsole('/admin/comments')
  const as = (username: string) => (method: string, path: string, body?: object) =>
    clientOf(backend, { username })(method, `/api/v1/admin/comments${path}`, { body })
  const [like] = (await as('hq')('GET', '?type=like')).body.data.list
  const [comment] = (await as('hq')('GET', '?status=rejected')).body.data.list
  const refused = [
    await as('chongqing')('DELETE', `/${like.id}?type=like`),
    await as('chongqing')('POST', `/${comment.rawId}/approve`),
    await as('chongqing')('PUT', '/config', { mode: 'pre' }),
  ]
  expect(refused.map(({ status }) => status)).toEqual([404, 404, 403])
  expect((await as('chengdu')('GET', '')).body.data.total).toBe(0)
  expect((await as('chongqing')('GET', '')).body.data.total).toBe(2)

  const counted = async () =>
    (await clientOf(backend)('GET', '/api/v1/articles/2')).body.data.like_count
  const before = await counted()
  await choose(/^点赞/)
  await see('共 1 条')
  await press('移除')
  await told('确定删除点赞吗？对应计数将同步回退。', '删除')
  await waitFor(() => expect(screen.queryByRole('button', { name: '移除' })).toBeNull())
  await as('hq')('DELETE', `/${like.id}?type=like`)
  expect(await counted()).toBe(before - 1)
})
