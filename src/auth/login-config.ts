import { BASE } from '@/core/api/api'
import type { AppRole } from '@/core/logins/saved-logins'
import type { Path } from '@/core/router/safe-router'

interface LoginConfig {
  role: AppRole
  brandSubtitle: string
  codeLoginPath: Path
  profilePath: Path
  homePath: Path
  supportPath: Path
  /** Where the device keeps the phone of the last login, and what was agreed to then. */
  lastPhoneKey: string
  agreementVersionsKey: string
}

/** What differs between the logins of the two phone apps. */
export const LOGIN_CONFIG: Record<AppRole, LoginConfig> = {
  family: {
    role: 'family',
    brandSubtitle: '登录晴禾乐居，开启养老服务',
    codeLoginPath: '/family-login',
    profilePath: '/profile',
    homePath: '/',
    supportPath: '/family/support',
    lastPhoneKey: 'family:lastPhone',
    agreementVersionsKey: 'family:agreementVersions',
  },
  caregiver: {
    role: 'caregiver',
    brandSubtitle: '登录晴禾乐居，开启护理服务',
    codeLoginPath: '/caregiver-login',
    profilePath: '/caregiver/profile',
    homePath: '/hall',
    supportPath: '/caregiver/support',
    lastPhoneKey: 'qinghecare:last_phone',
    agreementVersionsKey: 'caregiver:agreementVersions',
  },
}

/** Fills the background of the login and password pages. */
export const AUTH_BG_IMAGE =
  process.env.EXPO_PUBLIC_AUTH_BG_IMAGE ||
  `${BASE}/auth-background.jpg?w=1080&fit=crop&q=80&auto=format`
