import { createBackend } from '../backend'
import { clientOf } from '../client'
import { HOUR } from '../core/clock'
import type { Login } from '../core/levers'
import { saveSetting } from '../core/settings'
import { REVIEW_MODE } from './interactions'

const LIN = { role: 'family', phone: '13800000001' } as const
const TANG = { role: 'family', phone: '13800000051' } as const
const HQ = { username: 'hq' }
const CHENGDU = { username: 'chengdu' }
const ARTICLE = { title: '新文章', body: '正文', status: 'published' }

function open() {
  let now = Date.parse('2026-05-01T09:30:00+08:00')
  const backend = createBackend({ now: () => now })
  const ask = (login: Login | undefined, route: string, body?: object) => {
    const [method, path] = route.split(' ') as [string, string]
    return clientOf(backend, login)(method, `/api/v1${path}`, { body })
  }
  const data = async (...asked: Parameters<typeof ask>) => (await ask(...asked)).body.data
  const titlesIn = async (cityId: number) =>
    (await ask(undefined, `GET /catalog/articles?cityId=${cityId}`)).body.map(
      ({ title }: { title: string }) => title,
    )
  async function upload(login: Login) {
    const body = new FormData()
    body.append('file', new Blob(['picture'], { type: 'image/png' }), 'a.png')
    const headers = { authorization: `Bearer ${backend.levers.signIn(login).token}` }
    const request = new Request('http://localhost/api/v1/upload', { method: 'POST', headers, body })
    return ((await (await backend.fetch(request)).json()) as { url: string }).url
  }
  function wait(ms: number) {
    now += ms
  }
  return { backend, ask, data, titlesIn, upload, wait }
}

test('strangers write no article', async () => {
  const { ask } = open()
  for (const [login, route, status] of [
    [{ username: 'chengdu-finance' }, 'POST /branch/articles', 403],
    [LIN, 'POST /admin/articles', 403],
    [CHENGDU, 'DELETE /branch/articles/1', 403],
    [CHENGDU, 'PUT /branch/articles/1', 403],
    [CHENGDU, 'PATCH /branch/articles/1/status', 403],
    [CHENGDU, 'PUT /branch/articles/8', 404],
    [undefined, 'POST /articles/1/like', 401],
    [TANG, 'DELETE /articles/comments/3', 404],
    [TANG, 'DELETE /family/history/1', 404],
  ] as const) {
    expect([route, (await ask(login, route, ARTICLE)).status]).toEqual([route, status])
  }
})

test('a city writes into its own city, by weight, and a scheduled article waits', async () => {
  const { ask, titlesIn, wait } = open()
  const later = { ...ARTICLE, city_id: 2, publish_at: '2026-05-01 10:00', sort_weight: 5 }
  const unreadable = { ...later, publish_at: '2026-02-31 10:00' }
  expect((await ask(CHENGDU, 'POST /branch/articles', unreadable)).status).toBe(400)
  const { id } = (await ask(CHENGDU, 'POST /branch/articles', later)).body
  await ask(HQ, 'POST /admin/articles', { ...ARTICLE, title: '更新的' })
  expect(await titlesIn(1)).not.toContain('新文章')
  expect((await ask(LIN, `GET /articles/${id}`)).status).toBe(404)
  wait(HOUR)
  expect((await titlesIn(1)).slice(0, 2)).toEqual(['新文章', '更新的'])
  expect(await titlesIn(2)).not.toContain('新文章')
})

test("pictures outlast their upload's address, and a family's upload cannot be published", async () => {
  const { backend, ask, data, upload, wait } = open()
  const cover_url = await upload(HQ)
  const inBody = await upload(HQ)
  const stolen = { ...ARTICLE, body: `![](${await upload(LIN)})` }
  expect((await ask(HQ, 'POST /admin/articles', stolen)).status).toBeGreaterThanOrEqual(400)
  wait(HOUR)
  const sent = { ...ARTICLE, cover_url, body: `前\n ![图](${inBody})\r\n后` }
  const { id } = (await ask(HQ, 'POST /admin/articles', sent)).body
  const article = await data(undefined, `GET /articles/${id}`)
  for (const path of [article.cover_url, /\((.+)\)/.exec(article.body)![1]]) {
    expect((await backend.fetch(new Request(`http://localhost${path}`))).status).toBe(200)
  }
})

test('counters follow the records, and what is gone stays in favourites and history', async () => {
  const { ask, data } = open()
  for (const route of ['GET /articles/3', 'POST /articles/3/like', 'POST /articles/3/favorite']) {
    await ask(TANG, route)
    await ask(TANG, route)
  }
  await ask(undefined, 'POST /articles/3/read', { duration: 10, scroll_percent: 100 })
  expect(await data(LIN, 'GET /articles/3')).toMatchObject({
    like_count: 1,
    favorite_count: 1,
    is_liked: false,
    read_count: 2948,
  })
  await ask(HQ, 'DELETE /admin/articles/3')
  for (const route of ['GET /articles/favorites?page=1', 'GET /family/history?page=1']) {
    const list = [{ is_offline: true, title: expect.stringContaining('呛咳') }]
    expect(await data(TANG, route)).toMatchObject({ total: 1, list })
  }
  expect((await ask(TANG, 'DELETE /articles/3/favorite')).status).toBe(200)
})

test('comments: who sees which, how they are counted, and what is refused', async () => {
  const { backend, ask, data } = open()
  const thread = (login?: Login, sort = 'time') =>
    data(login, `GET /articles/2/comments?page=1&sort=${sort}`)
  const say = (content: string, parent_id?: number) =>
    ask(LIN, 'POST /articles/2/comments', { content, parent_id })
  for (const [login, total] of [
    [undefined, 2],
    [LIN, 2],
    [TANG, 4],
  ] as const) {
    expect((await thread(login)).total).toBe(total)
    expect((await data(login, 'GET /articles/2')).comment_count).toBe(total)
  }
  expect((await say('回复未公开的', 4)).status).toBe(404)
  await say('回复的回复', 2)
  await ask(TANG, 'DELETE /articles/comments/1')
  expect((await thread(undefined, 'hot')).list[0]).toMatchObject({
    is_deleted: true,
    content: '',
    replies: [{ reply_to_nick: '小唐' }, { content: '回复的回复', reply_to_nick: '晓雯' }],
  })
  backend.transact((db) => saveSetting(db, REVIEW_MODE, 'pre'))
  expect((await say('请加 微信')).body.code).toBe('SENSITIVE_WORD')
  for (let at = 0; at < 4; at++) expect((await say('好')).body.data.status).toBe('pending')
  expect((await say('好')).body.code).toBe('RATE_LIMITED')
  expect((await thread()).total).toBe(2)
})

test('a reply stays in sight when what it answers is rejected, whose text only its author keeps', async () => {
  const { ask, data } = open()
  const say = async (login: Login, content: string, parent_id?: number) =>
    (await data(login, 'POST /articles/2/comments', { content, parent_id })).id
  const id = await say(TANG, '加群')
  await say(LIN, '不要加群', id)
  await ask(HQ, `POST /admin/comments/${id}/reject`, { reason: '广告' })
  const seenBy = async (login?: Login) =>
    (await data(login, 'GET /articles/2/comments?page=1')).list.find(
      (one: { id: number }) => one.id === id,
    )
  const replies = [{ content: '不要加群' }]
  for (const login of [undefined, LIN]) {
    const seen = await seenBy(login)
    expect(seen).toMatchObject({ is_deleted: true, content: '', status: 'deleted', replies })
    expect(seen.reject_reason).toBeUndefined()
  }
  expect(await seenBy(TANG)).toMatchObject({ content: '加群', reject_reason: '广告', replies })
})
