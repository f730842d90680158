import { pass, see } from './gestures'
import { installPhoneUploads, phoneFile } from './phone-files'

type Outcome = 'video' | 'cancel' | 'failure'

/** The phone's camera: whether the user allows it, and what its next openings come to. */
export const camera = { isAllowed: true, next: [] as Outcome[], opened: 0 }

beforeEach(() => {
  Object.assign(camera, { isAllowed: true, next: [], opened: 0 })
  installPhoneUploads()
})

let files = 0

/** Makes a new picture. Each is another file, and as nameless as some phones hand it over. */
const newAsset = () => ({ uri: phoneFile(`shot-${++files}`, new Uint8Array(8000).fill(files)) })

/**
 * Stands in for the phone's picker: `jest.mock('expo-image-picker', () =>
 * require('@test/phone-camera').imagePicker)`
 */
export const imagePicker = {
  CameraType: { front: 'front' },
  requestCameraPermissionsAsync: async () => ({ granted: camera.isAllowed }),
  requestMediaLibraryPermissionsAsync: async () => ({ granted: true }),
  launchImageLibraryAsync: async () => ({ assets: [newAsset()] }),
  async launchCameraAsync() {
    camera.opened++
    const outcome = camera.next.shift()
    if (outcome === 'failure') throw new Error('The camera is busy')
    return { assets: outcome === 'cancel' ? null : [newAsset()] }
  },
}

/** Sits through the countdown of a liveness check, after which the camera opens by itself. */
export async function faceCamera() {
  await see('请正脸对准镜头，倒计时结束自动开始')
  await pass(5000)
}
