import type { AuthProfile } from '@/core/logins/saved-logins'

/** What every way to log in is answered with. */
export interface LoginAnswer {
  token: string
  profile: AuthProfile
  /** The login has created the account; logins by code or password say it in the profile. */
  isNewUser?: boolean
}
