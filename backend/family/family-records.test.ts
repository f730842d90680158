import type { AddressSaveBody } from '@/domain/elders/service-address'
import type { ElderSaveBody } from '@/family/account/elders/elder-form'
import { createBackend } from '../backend'
import { clientOf } from '../client'

const family = { role: 'family', phone: '13800000001' } as const
const newcomer = { role: 'family', phone: '13800000002' } as const

const mother: ElderSaveBody = {
  name: '周玉珍',
  gender: '女',
  age: 78,
  idCardNo: '330106194803124528',
  medicalHistory: '高血压',
  careLevel: '自理',
  mobility: '独立行走',
  medications: '降压药',
  barrierFree: ['防滑垫'],
  emergencyContact: { name: '周建国', phone: '13800000002' },
}

test('a family sees its own elders only, and never a whole ID number', async () => {
  const backend = createBackend()
  const own = clientOf(backend, newcomer)
  const other = clientOf(backend, family)
  const elders = '/api/v1/family/elders'
  expect((await own('GET', elders)).body).toEqual([])
  expect((await other('GET', elders)).body).toHaveLength(2)

  const { id } = (await own('POST', elders, { body: mother })).body
  const list = await own('GET', elders)
  expect(list.body).toMatchObject([
    { id, id_card_no: '330***********4528', id_card_masked: '330***********4528' },
  ])
  expect(JSON.stringify(list.body)).not.toContain(mother.idCardNo)

  const update = (client: typeof own, body: object) => client('PUT', `${elders}/${id}`, { body })
  expect((await update(other, mother)).status).toBe(404)
  expect((await own('POST', elders, { body: mother })).body.id).toBe(id)
  expect(await own('POST', elders, { body: { ...mother, name: '周玉' } })).toMatchObject({
    status: 409,
    body: { message: '该身份证号已用于「周玉珍」的档案，请直接编辑该档案' },
  })
  expect((await other('POST', elders, { body: mother })).status).toBe(200)

  // What the form leaves out was emptied, but for the number.
  const { medications: _, idCardNo: __, ...rest } = mother
  await update(own, { ...rest, barrierFree: [], emergencyContact: null })
  expect((await own('GET', elders)).body).toMatchObject([
    {
      medications: '',
      barrier_free: [],
      emergency_contact: null,
      medical_history: '高血压',
      id_card_no: '330***********4528',
    },
  ])
})

test('what a caregiver must know is kept whole or refused', async () => {
  const ask = clientOf(createBackend(), newcomer)
  const body = { ...mother, careTaboos: `${'翻身需右侧卧位。'.repeat(63)}青霉素过敏` }
  expect(await ask('POST', '/api/v1/family/elders', { body })).toMatchObject({
    status: 400,
    body: { message: '照护禁忌不能超过500字' },
  })
})

const home: AddressSaveBody = {
  contactName: '周玉珍',
  contactPhone: '13900001111',
  detail: '3号楼2单元501',
  regionCode: '510104',
  province: '四川省',
  city: '成都市',
  district: '武侯区',
  lat: null,
  lng: null,
  floorCount: null,
  hasElevator: null,
  parking: null,
}

const AT_JINHUA = { lat: 30.6541, lng: 104.0812 }
const AT_LIANGUI = { lat: 30.6402, lng: 104.1021 }
const IN_WUHOU = { lat: 30.6324, lng: 104.0609 }

test.each<[string, Partial<AddressSaveBody>, object]>([
  ['a point inside the district stays', { ...AT_JINHUA }, AT_JINHUA],
  [
    'one outside gives way to the text',
    { ...IN_WUHOU, detail: '莲桂家园1栋' },
    { ...AT_LIANGUI, area_name: '牛市口片区', district: '锦江区' },
  ],
  ['so does one far from the place named', { ...AT_JINHUA, detail: '莲桂家园1栋' }, AT_LIANGUI],
  ['there is always one', {}, { lat: expect.any(Number), lng: expect.any(Number) }],
  ['no caregiver comes to some', { regionCode: '510183' }, { area_id: null, district: '邛崃市' }],
])('the point of an address: %s', async (_, values, saved) => {
  const ask = clientOf(createBackend(), newcomer)
  const { body } = await ask('POST', '/api/v1/family/addresses', { body: { ...home, ...values } })
  const [address] = (await ask('GET', '/api/v1/family/addresses')).body
  expect(address).toMatchObject({ ...saved, is_default: true })
  expect(body).toEqual({ id: address.id, areaMatched: address.area_id !== null })
})

test('addresses are changed and deleted by their own family only', async () => {
  const backend = createBackend()
  const own = clientOf(backend, family)
  const other = clientOf(backend, newcomer)
  const path = '/api/v1/family/addresses/1'
  expect((await other('PUT', path, { body: home })).status).toBe(404)
  expect((await other('DELETE', path)).status).toBe(404)
  expect((await own('PUT', path, { body: { ...home, regionCode: '510100' } })).status).toBe(400)
  expect((await own('DELETE', path)).status).toBe(200)
  const left = await own('GET', '/api/v1/family/addresses')
  expect(left.body).toMatchObject([{ id: 2, is_default: true }])
})
