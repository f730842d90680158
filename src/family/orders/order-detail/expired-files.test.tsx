import { pressText } from '@test/gestures'
import { players } from '@test/phone'
import { renderApp } from '@test/render-app'
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native'
import { router } from 'expo-router'

const COMPLETED = 3

type Backend = Awaited<ReturnType<typeof renderApp>>

/** Adds a file to the order, as the caregiver does, and gives its key. */
async function addFile(backend: Backend, type: string): Promise<string> {
  const { token } = backend.levers.signIn({ role: 'caregiver', phone: '13800000101' })
  const body = new FormData()
  body.append('file', new File([type], 'file', { type }))
  const headers = { authorization: `Bearer ${token}` }
  const files = () => backend.levers.records('stored_files')
  const before = files().length
  const sending = fetch('http://localhost/api/v1/upload', { method: 'POST', headers, body })
  // A stream moves only while the test's clock does.
  await waitFor(() => expect(files()).toHaveLength(before + 1))
  const { id } = files().at(-1)!
  backend.levers.changeRecord({ name: 'stored_files', id, changes: { order_id: COMPLETED } })
  return (await (await sending).json()).key
}

test('an order that has been open for long still plays its recording and its film', async () => {
  const backend = await renderApp('/orders', { login: { role: 'family', phone: '13800000001' } })
  await screen.findAllByText(/上门助浴/)
  const changes = {
    extra_recordings: [await addFile(backend, 'audio/webm')],
    media: [{ kind: 'video', file: await addFile(backend, 'video/mp4') }],
  }
  backend.levers.changeRecord({ name: 'service_orders', id: COMPLETED, changes })
  act(() => router.push(`/family/order-detail?id=${COMPLETED}`))
  await screen.findByText('补充录音 1')
  backend.levers.advanceClock(11 * 60_000)

  await pressText('补充录音 1')
  await waitFor(() => expect(players).toMatchObject([{ playing: true }]))
  expect((await fetch(players[0]!.source.uri)).status).toBe(200)

  const film = () => screen.getByLabelText('服务视频 1').find(({ props }) => props.source?.html)
  const address = () => /src="(.*?)"/.exec(film().props.source.html)![1]!.replaceAll('&amp;', '&')
  expect((await fetch(address())).status).toBe(403)
  const data = JSON.stringify({ seconds: 42, wasPlaying: true })
  fireEvent(film(), 'message', { nativeEvent: { data } })
  await waitFor(() => expect(address()).toMatch(/#t=42$/))
  expect((await fetch(address())).status).toBe(200)
})
