import '../global.css'
import '@/core/shell/root-settings'
import { Stack } from 'expo-router'
import { DialogHost } from '@/core/dialogs/dialog-host'
import { ErrorBoundary } from '@/core/shell/error-boundary'
import { useFirstAim } from '@/core/shell/use-first-aim'
import { ToastHost } from '@/core/toast/toast-host'
import { STACK_OPTIONS } from '@/core/ui/stack-options'
import { pageLayout } from '@/session/stack-page'
import { AdminHostGuard } from './admin-host-guard'
import { Provider } from './provider'

export function RootLayout() {
  useFirstAim()
  return (
    <Provider>
      <ErrorBoundary name="root">
        <AdminHostGuard />
        <Stack screenOptions={STACK_OPTIONS} screenLayout={pageLayout} />
        <ToastHost />
        <DialogHost />
      </ErrorBoundary>
    </Provider>
  )
}
