import { createBackend } from '../backend'
import { clientOf } from '../client'
import { type SmsScene, sendSmsCode } from './sms-codes'

/** A backend for tests of logins: with a clock, and SMS codes without their captchas. */
export function authWorld() {
  let now = Date.parse('2026-03-05T08:30:00+08:00')
  const backend = createBackend({ now: () => now })
  return {
    backend,
    ask: clientOf(backend),
    later(ms: number) {
      now += ms
    },
    codeFor: (phone: string, scene: SmsScene = 'login') =>
      backend.transact((db) => sendSmsCode(db, { phone, scene, now })),
  }
}

export const bearer = ({ body }: { body: { token: string } }) => ({
  headers: { authorization: `Bearer ${body.token}` },
})
