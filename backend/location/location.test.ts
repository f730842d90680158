import { createBackend } from '../backend'
import { clientOf } from '../client'
import { openCity } from '../regions/open-city'
import { distanceMeters, districtAt, places } from './geography'

const family = { role: 'family', phone: '13800000001' } as const

test('every sample place lies in its own district, and distances are those of the earth', () => {
  expect(places.filter((place) => districtAt(place)?.code !== place.district)).toEqual([])
  const chengdu = { lat: 30.6562, lng: 104.0781 }
  const chongqing = { lat: 29.5571, lng: 106.5773 }
  expect(distanceMeters(chengdu, chongqing) / 1000).toBeCloseTo(269, -1)
})

test('the city of a point, and the network address where there is none', async () => {
  const backend = createBackend()
  const ask = clientOf(backend)
  const cityAt = async (query: string) =>
    (await ask('GET', `/api/v1/location/current-city${query}`)).body

  expect(await cityAt('?lat=30.654000&lng=104.081000')).toMatchObject({
    city_id: 1,
    city_name: '成都',
    area_name: '春熙路片区',
    supported: true,
    precise: true,
    point: { lat: 30.654, lng: 104.081 },
  })
  // Opened, but no caregiver comes to this county.
  expect(await cityAt('?lat=30.2&lng=103.5')).toMatchObject({ city_id: 1, area_id: null })
  expect(await cityAt('?lat=29.557&lng=106.577')).toMatchObject({ city_id: 2, city_name: '重庆' })

  const unopened = { city_id: null, city_name: '绵阳', supported: false, precise: true }
  expect(await cityAt('?lat=31.466&lng=104.744')).toMatchObject(unopened)
  const byNetwork = { city_id: 1, precise: false, degraded: true, source: 'ip', supported: true }
  expect(await cityAt('')).toMatchObject({ ...byNetwork, point: { lat: 30.6562, lng: 104.0781 } })
  expect(await cityAt('?lat=51.5&lng=-0.1')).toMatchObject(byNetwork)
  expect(await cityAt('?lat=91&lng=104')).toMatchObject({ code: 'BAD_POSITION' })

  const { org } = backend.transact((db) => openCity(db, { divisionCode: '510700' }))
  expect(await cityAt('?lat=31.466&lng=104.744')).toMatchObject({
    city_id: org.id,
    supported: true,
  })
})

test('a search finds places by word, by nearness and by region', async () => {
  const ask = clientOf(createBackend())
  const search = async (query: Record<string, string>) => {
    const { body } = await ask('GET', `/api/v1/location/poi?${new URLSearchParams(query)}`)
    return [body.items.map(({ name }: { name: string }) => name), body.empty]
  }
  const here = { lat: '30.6541', lng: '104.0812' }

  const [around] = await search(here)
  expect(around.slice(0, 2)).toEqual(['锦华苑', '春熙路步行街'])
  expect(around).not.toContain('天回康养中心')
  expect((await search({ ...here, keyword: '医院' }))[0][0]).toBe('锦江区人民医院')
  expect(await search({ keyword: '玉林 小区' })).toEqual([['玉林北苑'], undefined])
  expect((await search({ ...here, keyword: '步行街', region: '重庆市' }))[0]).toEqual([
    '观音桥步行街',
    '解放碑步行街',
    '南坪步行街',
  ])
  expect(await search({ ...here, keyword: '没有的地方' })).toEqual([[], 'not_found'])
  expect(await search({ lat: '51.5', lng: '-0.1' })).toEqual([[], undefined])
})

test('the address of a point ends at the door, the street or nowhere', async () => {
  const ask = clientOf(createBackend())
  const addressAt = async (lat: number, lng: number) =>
    (await ask('POST', '/api/v1/location/reverse-geocode', { body: { lat, lng } })).body

  expect(await addressAt(30.6542, 104.0813)).toMatchObject({
    formattedAddress: '四川省成都市锦江区红星路三段26号锦华苑',
    addressComponent: { township: '春熙路街道', street: '红星路三段26号', adcode: '510104' },
  })
  expect(await addressAt(29.571, 106.58)).toMatchObject({
    formattedAddress: '重庆市渝中区朝天门街道',
    addressComponent: { province: '重庆市', city: '重庆市', street: '' },
  })
  expect(await addressAt(51.5, -0.1)).toMatchObject({ formattedAddress: '' })
})

test('the division tree, its paths, and what the service areas refer to', async () => {
  const ask = clientOf(createBackend(), family)
  const get = async (path: string) => (await ask('GET', `/api/v1/${path}`)).body
  const names = (list: { name: string }[]) => list.map(({ name }) => name)

  const provinces: { name: string; hasChildren: boolean }[] = await get('regions?parent=root')
  expect([provinces.length, ...names(provinces.filter((one) => !one.hasChildren))]).toEqual([
    34,
    '台湾省',
    '香港特别行政区',
    '澳门特别行政区',
  ])
  expect(names(await get('regions?parent=510100'))).not.toContain('市辖区')
  expect(names(await get('regions?parent=410000')).at(-1)).toBe('济源市')
  expect(await get('regions?parent=500000')).toEqual([
    { code: '500100', name: '市辖区', level: 2, municipality: false, hasChildren: true },
    { code: '500200', name: '县', level: 2, municipality: false, hasChildren: true },
  ])
  expect(await get('regions?parent=500103')).toEqual([])
  const { path, ...rest } = await get('regions/path?code=500103')
  expect([names(path), rest]).toEqual([
    ['重庆市', '市辖区', '渝中区'],
    { ok: true, label: '重庆市 · 渝中区' },
  ])
  expect(await get('regions/path?code=1')).toEqual({ ok: false, label: '', path: [] })

  const areas = await get('catalog/areas')
  const addresses = await get('family/addresses')
  expect(addresses).toHaveLength(2)
  for (const { area_id, area_name, district } of addresses) {
    const area = areas.find(({ id }: { id: number }) => id === area_id)
    expect(area).toMatchObject({ name: area_name, district_name: district })
    expect(await get(`catalog/counties?cityId=${area.city_id}`)).toContainEqual({
      region_id: expect.any(Number),
      county_name: district,
    })
  }
})

test('positions are taken from the right callers, and never without coordinates', async () => {
  const backend = createBackend()
  const callers = [undefined, family, { role: 'caregiver', phone: '13800000101' } as const]
  for (const [path, body, ...statuses] of [
    ['family/location', { lat: 30.65, lng: 104.08, accuracy: null }, 401, 200, 403],
    ['family/location', { lat: '30.65', lng: 104.08 }, 401, 400, 403],
    ['caregiver/location', { lat: 30.65, lng: 104.08, city_id: 1 }, 401, 403, 200],
    ['auth/location-report', { scene: 'login', lat: null, failReason: '定位超时' }, 401, 200, 200],
    ['auth/location-report', { scene: 'elsewhere' }, 401, 400, 400],
    ['family/addresses', undefined, 401, 200, 403],
  ] as const) {
    const answers = await Promise.all(
      callers.map((login) =>
        clientOf(backend, login)(body ? 'POST' : 'GET', `/api/v1/${path}`, { body }),
      ),
    )
    expect([path, ...answers.map(({ status }) => status)]).toEqual([path, ...statuses])
  }
  expect(backend.levers.records('last_positions')).toHaveLength(2)
})
