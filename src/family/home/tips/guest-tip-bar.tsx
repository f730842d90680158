import type { AppRole } from '@/core/logins/saved-logins'
import { useSafeRouter } from '@/core/router/safe-router'
import { TipBar } from '@/domain/home/tips/tip-bar'
import { useDismissal } from '@/domain/home/tips/use-dismissal'
import { loginPageOf } from '@/session/use-auth-gate'

/** Offers a login. For guests alone. */
export function GuestTipBar({ role }: { role: AppRole }) {
  const router = useSafeRouter()
  const { isOpen, dismiss } = useDismissal('guest_tip_dismissed_v1', 'for good')
  if (!isOpen) return null
  return (
    <TipBar
      icon="circle-info"
      text="您正在浏览游客模式，登录后可预约服务"
      action="登录"
      onAction={() => router.push(loginPageOf(role))}
      onClose={dismiss}
    />
  )
}
