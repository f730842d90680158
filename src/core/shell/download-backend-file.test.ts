import { File, Paths } from 'expo-file-system'
import { shareAsync } from 'expo-sharing'
import {
  BASE,
  setApiNamespace,
  setAuthToken,
  setEnteredCityId,
  setGlobalFinanceCityParam,
  setGlobalRegionParam,
  setInspectRegionId,
} from '@/core/api/api'
import { downloadBackendFile } from './download-backend-file'

jest.mock('expo-sharing', () => ({ shareAsync: jest.fn() }))

const NOW = 1_767_225_600_000
const server = jest.fn()

beforeEach(() => {
  jest.useFakeTimers({ now: NOW, doNotFake: ['setImmediate', 'nextTick', 'queueMicrotask'] })
  jest.mocked(shareAsync).mockReset()
  server.mockReset().mockImplementation(async () => new Response('rows'))
  globalThis.fetch = server
  setAuthToken('secret')
  setGlobalFinanceCityParam(null)
  setGlobalRegionParam('')
  setInspectRegionId(null)
  setEnteredCityId(null)
  setApiNamespace('admin')
})
afterEach(() => jest.useRealTimers())

test.each([
  ['结算单.xlsx', `_.xlsx-${NOW}.xlsx`],
  ['晴禾乐居_退款审批.xlsx', `___.xlsx-${NOW}.xlsx`],
  ['medical_regulatory_ledger.csv', `medical_regulatory_ledger.csv-${NOW}.csv`],
  ['../../a b', `.._.._a_b-${NOW}.xlsx`],
])('the export "%s" is saved as "%s" and opened', async (name, saved) => {
  await downloadBackendFile('/api/v1/admin/finance/export', name)
  const file = new File(Paths.cache, saved)
  expect(await file.text()).toBe('rows')
  const [uri, options] = jest.mocked(shareAsync).mock.calls[0]!
  expect(uri).toBe(file.uri)
  expect(options?.mimeType).toMatch(saved.endsWith('.csv') ? 'text/csv' : 'spreadsheetml')
})

test.each([
  ['/api/v1/admin/finance/export', '/api/v1/admin/finance/export?cityId=7'],
  ['/api/v1/admin/finance/export?month=1', '/api/v1/admin/finance/export?month=1&cityId=7'],
  ['/api/v1/admin/finance/export?cityId=3', '/api/v1/admin/finance/export?cityId=3'],
  ['/api/v1/hospital/reports/export', '/api/v1/hospital/reports/export'],
])('with a finance city %s asks for %s', async (path, asked) => {
  setGlobalFinanceCityParam(7)
  await downloadBackendFile(path, 'a.xlsx')
  const [url, init] = server.mock.calls[0]
  expect(url).toBe(BASE + asked)
  expect(new Headers(init.headers).get('Authorization')).toBe('Bearer secret')
})

test('the data scope and an inspection go along, on the path as it is', async () => {
  setGlobalRegionParam('region_id=2')
  setInspectRegionId(2)
  setEnteredCityId(2)
  setApiNamespace('branch')
  await downloadBackendFile('/api/v1/admin/a', 'a.xlsx')
  await downloadBackendFile('/api/v1/admin/a', 'b.xlsx', { skipRegionParam: true })
  const [[scoped, init], [unscoped]] = server.mock.calls
  expect([scoped, unscoped]).toEqual([
    `${BASE}/api/v1/admin/a?region_id=2`,
    `${BASE}/api/v1/admin/a`,
  ])
  const headers = new Headers(init.headers)
  expect([headers.get('X-Inspect-Region'), headers.get('X-Entered-City')]).toEqual(['2', '2'])
})

test('without a login no authorisation goes along', async () => {
  setAuthToken(null)
  await downloadBackendFile('/api/v1/a', 'a.xlsx')
  expect(new Headers(server.mock.calls[0][1].headers).has('Authorization')).toBe(false)
})

test('a refused export is not opened and leaves the words to the caller', async () => {
  server.mockResolvedValue(new Response('{"error":"none"}', { status: 404 }))
  await expect(downloadBackendFile('/api/v1/a', 'a.xlsx')).rejects.toMatchObject({
    message: '',
    status: 404,
  })
  expect(shareAsync).not.toHaveBeenCalled()

  server.mockResolvedValue(new Response('<html>', { headers: { 'Content-Type': 'text/html' } }))
  await expect(downloadBackendFile('/api/v1/a', 'a.xlsx')).rejects.toMatchObject({ message: '' })

  server.mockRejectedValue(new TypeError('offline'))
  await expect(downloadBackendFile('/api/v1/a', 'a.xlsx')).rejects.toThrow('offline')
})
