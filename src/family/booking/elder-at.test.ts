import { act, renderHook, waitFor } from '@testing-library/react-native'
import { setSelectedAddress, useServedAddress } from '@/device/city/service-city'
import type { ElderRecord } from '@/domain/elders/elder-record'
import type { ServiceAddress } from '@/domain/elders/service-address'
import { isHomeOf } from './elder-at'

const living = (id: number, ...home_ids: number[]) => ({ id, home_ids }) as ElderRecord
const couple = [living(1, 5), living(2, 5)]

test.each([
  ['she lives elsewhere', 3, [...couple, living(3, 6)], 5, 6],
  ['she lives here too', 3, [...couple, living(3, 5, 6)], 6, 6],
  ['her home is not known', 3, [...couple, living(3)], 5, 5],
  ['nobody comes to her home', 3, [...couple, living(3, 8)], 5, 5],
  ['the couple has moved to a home that nobody knows', 1, couple, 7, 7],
  ['nobody was chosen', undefined, [...couple, living(3, 6)], 5, 5],
])('where a chosen elder is cared for: %s', async (_, elderId, elders, defaultId, servedId) => {
  const addresses = [4, 5, 6, 7, 8].map(
    (id) => ({ id, area_id: id === 8 ? null : 1, is_default: id === defaultId }) as ServiceAddress,
  )
  const { result } = renderHook(() => useServedAddress(addresses, isHomeOf(elderId, elders)))
  await waitFor(() => expect(result.current?.id).toBe(servedId))
})

test('an address that the family chooses meanwhile holds, wherever the elder lives', async () => {
  const addresses = [5, 6].map((id) => ({ id, area_id: 1, is_default: id === 5 }) as ServiceAddress)
  const isHome = isHomeOf(1, couple)
  const { result } = renderHook(() => useServedAddress(addresses, isHome))
  await waitFor(() => expect(result.current?.id).toBe(5))
  act(() => setSelectedAddress(6))
  expect(result.current?.id).toBe(6)
  act(() => setSelectedAddress(null))
  expect(result.current?.id).toBe(5)
})
