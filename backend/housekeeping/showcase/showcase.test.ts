import { createBackend } from '../../backend'
import { clientOf } from '../../client'

const DESK = '/api/v1/branch/hk/staff'
const SHOWCASE = '/api/v1/housekeeping/staff'
const LIU = 1
const WITHDRAWN = 4
const IN_CHONGQING = 5

function createWorld() {
  const backend = createBackend({})
  const chengdu = clientOf(backend, { username: 'chengdu' })
  const family = clientOf(backend, { role: 'family', phone: '13800000001' })
  const names = async (query: string) =>
    (await family('GET', SHOWCASE + query)).body.map(({ name }: { name: string }) => name)
  return { backend, chengdu, family, names }
}

test('families get those who are on, of one city, in their order', async () => {
  const { backend, chengdu, family, names } = createWorld()
  await chengdu('POST', DESK, { body: { name: '张姐', cityId: 2, sort: 0, rating: 0 } })
  expect(await names('?city_id=1')).toEqual(['张姐', '刘素芳', '唐小蓉', '吴碧华'])
  expect(await names('?city_id=2')).toEqual(['向红英'])
  expect(await names('')).not.toContain('向红英')
  const [first] = (await family('GET', `${SHOWCASE}?city_id=1`)).body
  expect(first).toMatchObject({ rating: 0, ratingManual: true, ordersManual: false })
  expect((await family('GET', `${SHOWCASE}/${WITHDRAWN}`)).status).toBe(404)
  expect((await clientOf(backend)('GET', SHOWCASE)).status).toBe(401)
})

test('an item off sale cannot be booked, but stays hers in the console', async () => {
  const { backend, chengdu, family } = createWorld()
  const { hkItemId } = (await family('GET', `${SHOWCASE}/${LIU}`)).body
  backend.levers.changeRecord({ name: 'catalog_items', id: hkItemId, changes: { status: 'off' } })
  expect((await family('GET', `${SHOWCASE}/${LIU}`)).body.hkItemId).toBeNull()

  const [before] = (await chengdu('GET', DESK)).body
  expect(before.hkItemId).toBe(hkItemId)
  expect((await chengdu('PUT', `${DESK}/${LIU}`, { body: before })).status).toBe(200)
  expect((await chengdu('GET', DESK)).body[0]).toEqual(before)
})

test("a city keeps to its own staff, and writes only with the mall's right", async () => {
  const { backend, chengdu } = createWorld()
  const body = { name: '改名', cityId: 1 }
  expect((await chengdu('GET', `${DESK}?cityId=2`)).body).toEqual([])
  expect((await chengdu('PUT', `${DESK}/${IN_CHONGQING}`, { body })).status).toBe(404)
  const dispatcher = clientOf(backend, { username: 'chengdu-dispatch' })
  expect((await dispatcher('PUT', `${DESK}/${LIU}`, { body })).status).toBe(403)
})

test.each([
  [{ rating: 5.1 }, 400],
  [{ rating: -1 }, 400],
  [{ years: -1 }, 400],
  [{ ordersDone: -3 }, 400],
  [{ hkItemId: 1 }, 400],
  [{ avatarKey: 'upload/1/not-there.jpg' }, 404],
])('%j is refused', async (sent, status) => {
  const { chengdu } = createWorld()
  expect((await chengdu('POST', DESK, { body: { name: '张姐', ...sent } })).status).toBe(status)
})
