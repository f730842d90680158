import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'
import { Platform } from 'react-native'
import { confirmAsync } from '@/core/dialogs/dialog-bus'
import { catchBackButton } from '@/core/router/browser-history'
import { holdNavigation } from '@/core/router/safe-router'

/**
 * While a page has unsaved changes, the menu, its links and the browser's back button ask first,
 * and so does the browser before it closes the tab. `discard` runs when the user leaves anyway.
 */
export function useLeaveQuestion(isChanged: boolean, title: string, discard: () => void) {
  const isHeld = useIsFocused() && isChanged
  const ask = useEffectEvent(async (leave: () => void) => {
    if (!(await confirmAsync(title, '当前修改尚未保存，确定离开吗？', '确定离开'))) return
    discard()
    leave()
  })
  useEffect(() => (isHeld ? holdNavigation((leave) => ask(leave)) : undefined), [isHeld])
  useEffect(() => {
    if (!isHeld || Platform.OS !== 'web') return
    const warn = (event: Event) => event.preventDefault()
    window.addEventListener('beforeunload', warn)
    const release = catchBackButton(() => ask(() => window.history.go(-1)))
    return () => {
      window.removeEventListener('beforeunload', warn)
      release()
    }
  }, [isHeld])
}
