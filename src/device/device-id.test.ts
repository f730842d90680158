import type AsyncStorageModule from '@react-native-async-storage/async-storage'

/** Starts the app again, with what the device has kept. */
function start(kept?: string) {
  let store!: typeof AsyncStorageModule
  let getDeviceId!: () => Promise<string>
  jest.isolateModules(() => {
    store = require('@react-native-async-storage/async-storage')
    getDeviceId = require('./device-id').getDeviceId
  })
  if (kept) store.setItem('app_device_id_v1', kept)
  return { store, getDeviceId }
}

test('the id is made once, also for calls at the same time, and kept', async () => {
  const first = start()
  const [id, same] = await Promise.all([first.getDeviceId(), first.getDeviceId()])
  expect(id).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)
  expect(same).toBe(id)
  expect(await first.store.getItem('app_device_id_v1')).toBe(id)
  expect(await start(id).getDeviceId()).toBe(id)
})

test('a store that fails gives one id for the run', async () => {
  const { store, getDeviceId } = start()
  jest.mocked(store.setItem).mockRejectedValue(new Error('disk'))
  const id = await getDeviceId()
  expect(id).toHaveLength(36)
  expect(await getDeviceId()).toBe(id)
})
