import { NoAnswer, TIMEOUT_CORE } from '@/core/api/api'
import { send } from '@/core/api/send'
import { safeObject } from '@/core/format/safe'
import type { AppRole, AuthProfile, AuthRecord } from '@/core/logins/saved-logins'

/**
 * Asks the backend whose login a link brings: anybody can write a link. This does not go through
 * `api`, where a refusal would end the login that the phone has.
 */
export async function checkLogin(
  token: string,
  role: AppRole,
  linked: AuthProfile,
): Promise<AuthRecord> {
  const headers = { Authorization: `Bearer ${token}` }
  const { status, data } = await send('/api/v1/auth/session', { headers }, TIMEOUT_CORE)
  if (status < 200 || status > 299) throw new Error('登录已过期，请重新登录')
  const named = safeObject(
    data as { role?: unknown; profile?: AuthProfile; error?: unknown } | null,
  )
  // A wireless network's login page says 200 to any token.
  if (named.error) throw new NoAnswer()
  const profile = safeObject(named.profile)
  const isOther =
    (named.role && named.role !== role) ||
    (idOf(profile) && idOf(linked) && idOf(profile) !== idOf(linked))
  if (isOther) throw new Error('登录信息不一致，请重新发起登录')
  return { token, role, profile: Object.keys(profile).length > 0 ? profile : linked }
}

export function readProfile(value: unknown): AuthProfile {
  try {
    return safeObject(typeof value === 'string' ? JSON.parse(value) : value)
  } catch {
    return {}
  }
}

/** Whether both are logins of one account, as far as that is known. */
export const isSameAccount = (one: AuthRecord, other: AuthRecord) =>
  one.token === other.token ||
  (idOf(one.profile) !== '' && idOf(one.profile) === idOf(other.profile))

const idOf = (profile: AuthProfile | null) =>
  String(profile?.id ?? profile?.userId ?? profile?.user_id ?? '')
