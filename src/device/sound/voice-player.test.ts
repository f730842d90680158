import { players } from '@test/phone'
import { markAuthHydrated, setAuthToken } from '@/core/api/api'
import { isPlaying, pause, play, synthesize } from './voice-player'

const A = 'http://localhost/a.wav'
const B = 'http://localhost/b.wav'

test('one voice at a time, and none that was stopped before it came', async () => {
  pause()
  expect(isPlaying()).toBe(false)
  await play(A)
  expect(isPlaying()).toBe(true)
  await play(B)
  expect(players.map(({ source }) => source.uri)).toEqual([B])
  const late = play(A)
  pause()
  await expect(late).rejects.toThrow('no longer wanted')
  await expect(play('http://localhost/broken')).rejects.toThrow('No such file')
  expect([isPlaying(), players.length]).toEqual([false, 0])
})

test('each text is synthesized anew; an answer without a sound is a failure', async () => {
  setAuthToken('T')
  markAuthHydrated()
  const bodies: unknown[] = []
  const answers = [{ audioUrl: A }, { audioUrl: B }, { audioUrl: '' }]
  globalThis.fetch = async (_, init) => {
    bodies.push(JSON.parse(String(init?.body)))
    return Response.json(answers.shift())
  }
  expect([await synthesize(' 提醒 '), await synthesize(' 提醒 ')]).toEqual([A, B])
  await expect(synthesize('')).rejects.toThrow('empty audioUrl')
  expect(bodies[1]).toEqual({ text: ' 提醒 ', voiceType: 1001 })
})
