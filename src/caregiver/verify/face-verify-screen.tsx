import { useIsFocused } from 'expo-router'
import { useEffect } from 'react'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { PlaceholderScreen } from '@/placeholder/placeholder-screen'
import { useRequireAuth } from '@/session/use-require-auth'
import { caregiverMe } from '../work/caregiver-me'
import { notifyVerifyPassed } from '../work/gates/verify-retry'

const ASK_EVERY = 2000
const LEAVE_AFTER = 1500

/** The check cannot be taken here yet: this waits until the platform says that it is passed. */
export function CgFaceVerifyScreen() {
  const router = useSafeRouter()
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  const me = useScreenQuery({ ...caregiverMe(), enabled: ready, refetchInterval: ASK_EVERY })
  const hasPassed = me.isFetchedAfterMount && me.data?.face_check_status === 'passed'
  const isLeaving = useIsFocused() && hasPassed

  useEffect(() => {
    if (!isLeaving) return
    const timer = setTimeout(() => {
      notifyVerifyPassed()
      safeToast('success', '核身通过')
      router.backOr('/hall')
    }, LEAVE_AFTER)
    return () => clearTimeout(timer)
  }, [isLeaving, router])

  return <PlaceholderScreen />
}
