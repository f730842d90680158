import { dismissActiveDialog, getDialogState } from '@/core/dialogs/dialog-bus'
import { mountToastDisplay, type ToastMessage } from '@/core/toast/toast'
import { ensurePermissionNoticed, PERMISSION_PURPOSE } from './permission-notice'

const shown: (ToastMessage | null)[] = []
beforeAll(() => mountToastDisplay((toast) => shown.push(toast)))

test('the camera notice waits for the reader, once', async () => {
  let isOver = false
  const notice = ensurePermissionNoticed('camera').then(() => {
    isOver = true
  })
  await new Promise(setImmediate)
  expect(getDialogState()).toMatchObject({ title: '权限说明', content: PERMISSION_PURPOSE.camera })
  expect(isOver).toBe(false)
  dismissActiveDialog()
  await notice
  await ensurePermissionNoticed('camera')
  expect(getDialogState()).toBeNull()
})

test('the location notice is a toast that nobody waits for, once', async () => {
  await ensurePermissionNoticed('location')
  await ensurePermissionNoticed('location')
  await ensurePermissionNoticed('library', { nonBlocking: true })
  expect(shown.map((toast) => toast?.text2)).toEqual([
    PERMISSION_PURPOSE.location,
    PERMISSION_PURPOSE.library,
  ])
  expect(getDialogState()).toBeNull()
})
