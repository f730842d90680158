import type { AuthProfile } from '@/core/logins/saved-logins'

/** What every way to log in is answered with. */
export interface LoginAnswer {
  token: string
  profile: AuthProfile
  /** The login has created the account; logins by code or password say it in the profile. */
  isNewUser?: boolean
}

/** An answer without a token is no login: it would be saved over the one that works. */
export function assertLogin(answer: unknown, failure: string): asserts answer is LoginAnswer {
  const token = (answer as Partial<LoginAnswer> | null)?.token
  if (typeof token !== 'string' || !token) throw new Error(failure)
}
