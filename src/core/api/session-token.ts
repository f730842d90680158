import { type Role, readAnyAuthToken, readAuthByRole } from '../logins/saved-logins'
import { within } from '../within'
import { send, TIMEOUT_CORE } from './send'

/** The longest that a request waits for the saved login, in ms. */
const RESTORE_WAIT = 3000
/** How long the verdict of a session check holds, in ms. */
const VERDICT_LIFE = 3000
/** The least time between two calls of the 401 handler, in ms. */
const NOTICE_GAP = 1000

let sessionToken: string | null = null
let roleHint: Role | null = null
let onUnauthorized: (() => void) | null = null
let lastNoticeAt = 0
let lastVerdict: { token: string; valid: boolean; at: number } | null = null
const checks = new Map<string, Promise<boolean>>()

let release = () => {}
const restored = new Promise<void>((resolve) => {
  release = resolve
})

/** Lets the requests go that wait for the saved login. */
export function markAuthHydrated() {
  release()
}

export async function waitForLogin() {
  await within(RESTORE_WAIT, restored)
}

export function setAuthToken(token: string | null) {
  sessionToken = token
}

/** The role whose saved login may step in when the server wants another one. */
export function setApiRoleHint(role: Role | null) {
  roleHint = role
}

export function setOnUnauthorized(handler: (() => void) | null) {
  onUnauthorized = handler
}

/** The token that a request carries: the session's, else the first saved one of any role. */
export async function getApiToken(): Promise<string | null> {
  if (sessionToken) return sessionToken
  const saved = await readAnyAuthToken()
  return sessionToken || saved
}

export async function getHintedToken(): Promise<string | null> {
  return (roleHint && (await readAuthByRole(roleHint))?.token) || null
}

/** Ends the session over a refused token, if it is the session's and really invalid. */
export async function reportRefusedToken(token: string) {
  if (await verifyTokenStillValid(token)) return
  // Answers may come late: the login that they refuse has then been closed or replaced.
  if ((await getApiToken()) !== token) return
  const now = Date.now()
  if (now - lastNoticeAt <= NOTICE_GAP) return
  lastNoticeAt = now
  onUnauthorized?.()
}

async function verifyTokenStillValid(token: string): Promise<boolean> {
  if (lastVerdict?.token === token && Date.now() - lastVerdict.at < VERDICT_LIFE) {
    return lastVerdict.valid
  }
  let check = checks.get(token)
  if (!check) {
    check = checkSession(token).finally(() => checks.delete(token))
    checks.set(token, check)
  }
  return check
}

async function checkSession(token: string): Promise<boolean> {
  try {
    const headers = { Authorization: `Bearer ${token}` }
    const { status } = await send('/api/v1/auth/session', { headers }, TIMEOUT_CORE)
    const valid = status >= 200 && status < 300
    lastVerdict = { token, valid, at: Date.now() }
    return valid
  } catch {
    // Nobody answered: that says nothing about the login.
    return true
  }
}
