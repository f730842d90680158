import { useEffect, useEffectEvent } from 'react'
import type { AppRole } from '@/core/logins/saved-logins'
import { sidePart } from '@/core/ui/lazy-part'
import { useDismissal } from './use-dismissal'

export type ProfileCardProps = {
  role: AppRole
  nickname?: string | null
  avatarUrl?: string | null
  phone?: string | null
  idVerified?: boolean | string | null
  /** Whether the caller has read the profile. */
  meLoaded: boolean
  onVisibilityChange?: (isVisible: boolean) => void
}

// Few need it, and it brings the upload with it.
const ProfileForm = sidePart(async () => (await import('./profile-form')).ProfileForm)

/** Asks for a name, those whom nobody could recognise yet. */
export function ProfileCompleteCard({ onVisibilityChange, ...props }: ProfileCardProps) {
  const { isOpen, dismiss } = useDismissal('profile_complete_card_dismissed_v1')
  const isVerified = props.idVerified === true || props.idVerified === 'true'
  const isVisible = props.meLoaded && !isVerified && !props.nickname && isOpen

  const tell = useEffectEvent((visible: boolean) => onVisibilityChange?.(visible))
  useEffect(() => tell(isVisible), [isVisible])

  if (!isVisible) return null
  return <ProfileForm {...props} onDismiss={dismiss} />
}
