import { usePathname } from 'expo-router'
import { useEffect, useRef } from 'react'
import { initPush, registerPush } from '@/device/push'
import { useAuth } from '@/session/auth-context'

/** Registers the device once for every new family or caregiver login. */
export function PushLifecycleBridge() {
  const { token, role, isLoading } = useAuth()
  const known = Boolean(usePathname())
  const lastKey = useRef<string>(undefined)

  useEffect(() => {
    if (!known || isLoading) return
    const key = token && role ? `${role}:${token}` : 'anon'
    if (key === lastKey.current) return
    lastKey.current = key
    if (role !== 'family' && role !== 'caregiver') return

    let current = true
    Promise.resolve(initPush(role)).then(() => {
      if (current) return registerPush(role)
    })
    return () => {
      current = false
    }
  }, [token, role, isLoading, known])

  return null
}
