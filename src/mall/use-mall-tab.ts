import { useIsFocused, useNavigation } from 'expo-router'
import { useEffect } from 'react'
import { useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { useMallEnabled } from '@/family/home/tabs/use-mall-enabled'

/**
 * Tells the shop and the cart whether they are tabs: they are also pages of their own. A closed
 * mall leads home.
 */
export function useMallTab() {
  const router = useSafeRouter()
  const isOpen = useMallEnabled()
  // Only the tab in front speaks: both may be mounted.
  const mustLeave = useIsFocused() && !isOpen
  useEffect(() => {
    if (!mustLeave) return
    safeToast('error', '适老商城暂未开放')
    router.replace('/')
  }, [mustLeave, router])
  return { isTab: useNavigation().getState()?.type === 'tab' }
}
