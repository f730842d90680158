import { QueryClientProvider } from '@tanstack/react-query'
import { usePathname } from 'expo-router'
import { type ReactNode, useEffect } from 'react'
import { Uniwind } from 'uniwind'
import { LoginFlowProvider } from '@/auth/login-flow'
import { isAdminRoute } from '@/console/shell/console-routes'
import { OverlayHost } from '@/core/overlay/overlay-host'
import { queryClient } from '@/core/query/query-client'
import { useCachePerLogin } from '@/core/query/use-cache-per-login'
import { KeyboardRoot } from '@/core/ui/keyboard-root'
import { PhoneColumn } from '@/core/ui/phone-column'
import { CartProvider } from '@/family/booking/cart/cart-context'
import { AuthProvider, useAuth } from '@/session/auth-context'

/** Holds all that every screen can rely on, mounted once for the whole run of the app. */
export function Provider({ children }: { children: ReactNode }) {
  // The phone's dark mode does not change the app's colours.
  useEffect(() => Uniwind.setTheme('light'), [])

  return (
    <QueryClientProvider client={queryClient}>
      <AuthProvider>
        <LoginCache />
        <LoginFlowProvider>
          <CartProvider>
            <KeyboardRoot>
              <Window>{children}</Window>
            </KeyboardRoot>
          </CartProvider>
        </LoginFlowProvider>
      </AuthProvider>
    </QueryClientProvider>
  )
}

function LoginCache() {
  const { isLoading, role, token } = useAuth()
  useCachePerLogin(isLoading ? undefined : `${role ?? ''}${token ?? ''}`)
  return null
}

function Window({ children }: { children: ReactNode }) {
  return (
    <PhoneColumn wide={isAdminRoute(usePathname())}>
      <OverlayHost>{children}</OverlayHost>
    </PhoneColumn>
  )
}
