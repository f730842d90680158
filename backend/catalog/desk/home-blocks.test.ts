import { createBackend } from '../../backend'
import { clientOf } from '../../client'
import { accounts } from '../../core/accounts'

const BLOCKS = '/api/v1/admin/catalog/home-blocks'
const SWITCH = '/api/v1/admin/catalog/quick-entries/festival-care'
const COUPONS = '/api/v1/admin/coupon-templates'

const pageOf = (title: string) => ({
  blockOrder: ['mallBanner'],
  blocks: { mallBanner: { type: 'mallBanner', key: 'mallBanner', title } },
})
const titled = (title: string) => ({
  body: { blocks: { family: pageOf(title), caregiver: pageOf(title) } },
})
const COUPON = { body: { title: '重阳券', amount: 20, validDays: 7 } }

function world() {
  const backend = createBackend()
  const as = (username: string) => clientOf(backend, { username })
  const get = async (path: string, client = clientOf(backend)) =>
    (await client('GET', `/api/v1/catalog${path}`)).body
  const grant = (username: string, permissions: Record<string, boolean>) =>
    backend.transact((db) =>
      db(accounts).update(db(accounts).find({ username })!.id, { permissions }),
    )
  return { backend, as, get, grant }
}

test('a city’s composition reaches its own families and caregivers only, each state under its own version', async () => {
  const { backend, as, get } = world()
  const chengdu = as('chengdu')
  const titleIn = async (query: string, client?: typeof chengdu) =>
    (await get(`/site-config${query}`, client)).homeBlocks.family.blocks.mallBanner.title
  const versions: unknown[] = []
  const noteVersion = async () => versions.push((await get('/site-config?cityId=1')).version)

  await noteVersion()
  const saved = await chengdu('PUT', `${BLOCKS}?cityId=2`, {
    body: { ...titled('成都').body, cityId: 2 },
  })
  expect(saved.body.source).toBe('city')
  await noteVersion()
  // Headquarters' own one opens and closes the mall, whose goods each home shows.
  await as('hq')('PUT', BLOCKS, titled('全国'))
  await noteVersion()
  await as('hq')('PUT', SWITCH, { body: { enabled: false } })
  await noteVersion()
  expect((await get('/site-config?cityId=2')).version).not.toBe(versions.at(-1))

  const caregiver = clientOf(backend, { role: 'caregiver', phone: '13800000101' })
  expect([await titleIn('?cityId=1'), await titleIn('', caregiver)]).toEqual(['成都', '成都'])
  expect([await titleIn('?cityId=2'), await titleIn('')]).toEqual(['全国', '全国'])

  expect((await as('hq')('DELETE', `${BLOCKS}/city`)).status).toBe(400)
  expect((await chengdu('DELETE', `${BLOCKS}/city`)).body.source).toBe('global')
  await noteVersion()
  expect(await titleIn('?cityId=1')).toBe('全国')
  expect(new Set(versions).size).toBe(5)
})

test.each([
  ['no ends', {}],
  ['one end', { family: pageOf('') }],
  [
    'a block that is none',
    { family: { blockOrder: [], blocks: { a: null } }, caregiver: pageOf('') },
  ],
  [
    'a script for a picture',
    {
      family: {
        blockOrder: [],
        blocks: { a: { type: 'carousel', slides: [{ image: 'javascript:1' }] } },
      },
      caregiver: pageOf(''),
    },
  ],
])('a composition with %s is refused', async (_, blocks) => {
  expect((await world().as('hq')('PUT', BLOCKS, { body: { blocks } })).status).toBe(400)
})

test('a city switches its own entry, sees its own sessions, and sets no hot flag', async () => {
  const { as, get } = world()
  const chengdu = as('chengdu')
  await chengdu('PUT', SWITCH, { body: { enabled: false, city_id: 0 } })
  expect((await get('/quick-entries?cityId=1'))['festival-care']).toBe(false)
  expect((await get('/quick-entries?cityId=2'))['festival-care']).toBe(true)

  const { body: sessions } = await chengdu('GET', '/api/v1/admin/catalog/activity-stats')
  expect(new Set(sessions.map((one: { city_id: number }) => one.city_id))).toEqual(new Set([1]))
  expect([sessions[0].status, sessions.at(-1).status]).toEqual(['full', 'open'])

  for (const goods of ['items', 'packages']) {
    const flag = await chengdu('PUT', `/api/v1/admin/catalog/${goods}/1`, { body: { isHot: true } })
    expect(flag.status).toBe(403)
  }
})

test.each([
  ['homeblock.publish', 'PUT', BLOCKS, titled('')],
  ['homeblock.publish', 'DELETE', `${BLOCKS}/city`, {}],
  ['activity.publish', 'PUT', SWITCH, { body: { enabled: true } }],
  ['coupon.publish', 'POST', COUPONS, COUPON],
  ['coupon.issue', 'POST', COUPONS, COUPON],
])('without %s a city cannot %s %s', async (code, method, path, sent) => {
  const { as, grant } = world()
  expect((await as('chengdu')(method, path, sent)).status).toBe(200)
  grant('chengdu', { [code]: false })
  expect((await as('chengdu')(method, path, sent)).status).toBe(403)
})

test('a city changes only its own coupons, and a claimed one keeps its amount and end', async () => {
  const { backend, as } = world()
  const family = clientOf(backend, { role: 'family', phone: '13800000002' })
  const { id } = (await as('chengdu')('POST', COUPONS, COUPON)).body
  await family('POST', '/api/v1/family/coupons/claim', { body: { templateId: id } })
  const held = (await family('GET', '/api/v1/family/coupons')).body
  expect(held).toMatchObject([{ amount: 20 }])

  const change = async (who: string, target: number, body: object) =>
    (await as(who)('PUT', `${COUPONS}/${target}`, { body })).status
  expect(await change('chongqing', id, { amount: 1 })).toBe(403)
  expect(await change('chengdu', 1, { status: 'disabled' })).toBe(403)
  expect(await change('chengdu', id, { amount: 0 })).toBe(400)
  expect(await change('chengdu', id, { amount: 5, validDays: null })).toBe(200)
  expect((await family('GET', '/api/v1/family/coupons')).body).toEqual(held)
  const [row] = (await as('hq')('GET', COUPONS)).body
  expect(row).toMatchObject({ title: '重阳券', amount: 5, validDays: null, receivedQty: 1 })
})
