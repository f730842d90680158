import type { Role } from '@/core/logins/saved-logins'
import { clientOf } from '../client'
import type { Platform } from '../core/platform'

type Login = { role: Role; phone: string }

/** Uploads a photo or a video as an account, and gives its key: for tests. */
export async function uploadAs(backend: Platform, login: Login, type: 'image/png' | 'video/mp4') {
  const body = new FormData()
  body.append('file', new File([new Uint8Array(8000).fill(7)], type.replace('/', '.'), { type }))
  const headers = { authorization: `Bearer ${backend.levers.signIn(login).token}` }
  const request = new Request('http://localhost/api/v1/upload', { method: 'POST', headers, body })
  return ((await (await backend.fetch(request)).json()) as { key: string }).key
}

/** A caregiver passes the face check, with the requests that her app sends. */
export async function showFace(backend: Platform, phone: string) {
  const login = { role: 'caregiver', phone } as const
  const ask = clientOf(backend, login)
  const me = (await ask('GET', '/api/v1/caregiver/me')).body
  const { sessionId } = (await ask('POST', '/api/v1/caregiver/liveness/session')).body
  const videoKey = await uploadAs(backend, login, 'video/mp4')
  const body = { sessionId, videoKey, name: me.name, idCardFrontKey: me.id_card_front_key }
  return ask('POST', '/api/v1/caregiver/liveness/verify', { body })
}
