import { textField } from '../core/body'
import type { Area } from '../core/platform'
import { FileAnswer } from '../files/file-answer'
import { tones } from './sound'

const PATH = '/api/v1/tts/audio'
const MOST_TONES = 100

/** The address of a sound, on this platform: it stands for recordings. */
export const soundPath = (count: number) => `${PATH}/${Math.min(MOST_TONES, count)}.wav`

/** How many tones the sound at such an address has. */
export const tonesAt = (path: string) => Number.parseInt(path.slice(PATH.length + 1), 10) || 0

/** Has no voice to read texts aloud with, and says so: the phones' own speak then. */
export const speech: Area = {
  name: 'speech',
  routes(api) {
    api.post('/api/v1/tts/synthesize', 'signed-in', ({ body }) => {
      textField(body, 'text')
      return { audioUrl: null }
    })

    api.get(`${PATH}/:name{[0-9]{1,3}\\.wav}`, 'public', ({ params, request }) =>
      soundAnswer(request, Number.parseInt(params.name ?? '', 10)),
    )
  },
}

export function soundAnswer(request: Request, count: number) {
  const bytes = tones(Math.min(MOST_TONES, count))
  const read = (_: string, start: number, end: number) =>
    new Blob([new Uint8Array(bytes.subarray(start, end + 1))]).stream()
  const file = { hash: '', size: bytes.length, type: 'audio/wav' }
  return new FileAnswer({ read }, file, { range: request.headers.get('range'), download: false })
}
