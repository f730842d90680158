import { useIsFetching } from '@tanstack/react-query'
import { usePathname } from 'expo-router'
import { useEffect } from 'react'
import { useAuth } from '@/session/auth-context'

// The route files, not their screens: a module with two ways in would land in the common script.
const category = () => import('../app/family/category')
const checkout = () =>
  Promise.all([import('../app/family/booking'), import('@/core/ui/icon/glyphs')])

/** How long a screen has asked for nothing when it counts as loaded, in ms. */
const REST = 500

/** Fetches the scripts of the way to a booking one step ahead, while the line is free. */
export function NextScreens() {
  const path = usePathname()
  const { role } = useAuth()
  const isResting = useIsFetching() === 0

  useEffect(() => {
    if (!isResting) return
    const timer = setTimeout(() => {
      // What fails here is asked for again when its screen opens.
      for (const load of nextAfter(path, role === 'family')) load().catch(() => {})
    }, REST)
    return () => clearTimeout(timer)
  }, [path, role, isResting])

  return null
}

function nextAfter(path: string, canBook: boolean) {
  if (path === '/') return canBook ? [category, checkout] : [category]
  return path === '/family/category' ? [checkout] : []
}
