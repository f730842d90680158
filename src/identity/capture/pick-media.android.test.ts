import { camera } from '@test/phone'
import { localStore } from '@/core/storage/local-store'
import { pickMedia } from './pick-media'

test('the photo during which Android ended the app is there when it is wanted again', async () => {
  await localStore.set('perm_notice_camera', '1')
  camera.next.push('end of the app')
  void pickMedia('camera', 'image', '国徽面')
  while (camera.opened === 0) await new Promise(setImmediate)

  expect(await pickMedia('camera', 'image', '国徽面')).toMatchObject({ uri: expect.anything() })
  expect(camera.opened).toBe(1)
  await pickMedia('camera', 'image', '国徽面')
  expect(camera.opened).toBe(2)

  camera.next.push('end of the app')
  void pickMedia('camera', 'image', '国徽面')
  while (camera.opened === 2) await new Promise(setImmediate)
  await pickMedia('camera', 'image', '人像面')
  expect(camera.opened).toBe(4)
})
