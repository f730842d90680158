import { Stack } from 'expo-router'
import { STACK_OPTIONS } from '@/core/ui/stack-options'
import { pageLayout } from '@/session/stack-page'

export function CaregiverLayout() {
  return (
    <Stack screenOptions={STACK_OPTIONS} screenLayout={pageLayout}>
      <Stack.Screen
        name="hall"
        listeners={({ navigation, route }) => ({
          // A login that began in a pool opens a second hall; the first and the pool would poll on.
          focus() {
            if (navigation.getState().index > 0) navigation.reset({ index: 0, routes: [route] })
          },
        })}
      />
    </Stack>
  )
}
