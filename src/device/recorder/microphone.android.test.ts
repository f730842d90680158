import { hangUp, microphone, showApp, takeCall } from '@test/phone'
import { Platform } from 'react-native'
import { openMicrophone } from './microphone'

// The first version of Android that asks whether an app may show notifications.
jest.spyOn(Platform as { Version: number }, 'Version', 'get').mockReturnValue(33)

test('Android records with the screen off, notifications refused; during a call it is silent', async () => {
  microphone.mayNotify = false
  const recording = await openMicrophone(() => {})
  showApp('background')
  expect(recording.state()).toBe('recording')
  takeCall()
  expect(recording.state()).toBe('silent')
  hangUp()
  expect(recording.state()).toBe('recording')
  await recording.stop()
})

test('no take begins out of sight, where Android would hear nothing', async () => {
  showApp('background')
  await expect(openMicrophone(() => {})).rejects.toThrow('out of sight')
  expect(microphone.recorders).toEqual([])
})
