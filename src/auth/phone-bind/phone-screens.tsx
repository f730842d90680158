import { CAREGIVER_CONTENT_BOTTOM_PADDING } from '@/caregiver/work/shell/tab-bar-size'
import type { AppRole } from '@/core/logins/saved-logins'
import { lazyPart } from '@/core/ui/lazy-part'
import { Screen } from '@/core/ui/screen'

// Four routes show it: imported directly, it would be part of every visitor's first load.
const PhoneBindFlow = lazyPart(
  async () => (await import('./phone-bind-flow')).PhoneBindFlow,
  <Screen />,
)

const screenOf = (role: AppRole, mode: 'bind' | 'change', bottomPadding?: number) =>
  function PhoneScreen() {
    return <PhoneBindFlow role={role} mode={mode} bottomPadding={bottomPadding} />
  }

export const FamilyBindPhoneScreen = screenOf('family', 'bind')
export const FamilyChangePhoneScreen = screenOf('family', 'change')
export const CgBindPhoneScreen = screenOf('caregiver', 'bind', CAREGIVER_CONTENT_BOTTOM_PADDING)
export const CgChangePhoneScreen = screenOf('caregiver', 'change', CAREGIVER_CONTENT_BOTTOM_PADDING)
