import type { AppRole } from '@/core/logins/saved-logins'
import { CAREGIVER_CONTENT_BOTTOM_PADDING } from '@/core/ui/tab-bar-size'
import { PhoneBindFlow } from './phone-bind-flow'

const screenOf = (role: AppRole, mode: 'bind' | 'change', bottomPadding?: number) =>
  function PhoneScreen() {
    return <PhoneBindFlow role={role} mode={mode} bottomPadding={bottomPadding} />
  }

export const FamilyBindPhoneScreen = screenOf('family', 'bind')
export const FamilyChangePhoneScreen = screenOf('family', 'change')
export const CgBindPhoneScreen = screenOf('caregiver', 'bind', CAREGIVER_CONTENT_BOTTOM_PADDING)
export const CgChangePhoneScreen = screenOf('caregiver', 'change', CAREGIVER_CONTENT_BOTTOM_PADDING)
