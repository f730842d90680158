import { pressText } from '@test/gestures'
import { renderRouter, screen, waitFor } from 'expo-router/testing-library'
import { getDialogState } from '@/core/dialogs/dialog-bus'
import { Button } from '@/core/ui/button'
import { GuestGate } from './guest-gate'
import { useAuthGate } from './use-auth-gate'

const allowed: boolean[] = []

function Booking() {
  const { guardTrade } = useAuthGate()
  const book = async () => allowed.push(await guardTrade('预约服务'))
  return <Button label="预约" onPress={book} />
}

test('a guest is asked to log in before a booking', async () => {
  renderRouter({ index: Booking, 'family-login': () => null })
  await pressText('预约')
  expect(getDialogState()).toMatchObject({ title: '登录后即可预约服务', cancelText: '再看看' })
  getDialogState()?.onCancel?.()
  await waitFor(() => expect(allowed).toEqual([false]))
  expect(screen).toHavePathname('/')

  await pressText('预约')
  getDialogState()?.onConfirm?.()
  await waitFor(() => expect(screen).toHavePathname('/family-login'))
  expect(allowed).toEqual([false, false])
})

test("a caregiver's tab leads a guest to the caregivers' login", async () => {
  renderRouter({ index: () => <GuestGate role="caregiver" />, 'caregiver-login': () => null })
  expect(screen.getByText('登录后查看')).toBeTruthy()
  await pressText('去登录')
  await waitFor(() => expect(screen).toHavePathname('/caregiver-login'))
})
