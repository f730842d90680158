import { Stack } from 'expo-router'
import { STACK_OPTIONS } from '@/core/ui/stack-options'
import { usePresenceHeartbeat } from '@/device/presence-heartbeat'
import { useAuth } from '@/session/auth-context'

export function CaregiverLayout() {
  const { token, role } = useAuth()
  usePresenceHeartbeat(Boolean(token) && role === 'caregiver')
  return <Stack screenOptions={STACK_OPTIONS} />
}
