import { Stack } from 'expo-router'
import { STACK_OPTIONS } from '@/core/ui/stack-options'

/** The plain frame of a group of paths whose own frame is not built yet. */
export function PlaceholderLayout() {
  return <Stack screenOptions={STACK_OPTIONS} />
}
