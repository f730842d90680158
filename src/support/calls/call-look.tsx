import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { palette } from '@/core/ui/theme'
import { useColor } from '@/core/ui/use-color'

export type CallLook = Record<keyof typeof palette.nightCall, string> & { isDark: boolean }

/**
 * Gives the colours of a call's cards. The family's screens are light and follow the theme, the
 * caregiver's trip is dark.
 */
export function useCallLook(variant?: string): CallLook {
  const light = {
    card: useColor('surface'),
    soft: useColor('brand-soft'),
    line: useColor('line'),
    ink: useColor('ink'),
    muted: useColor('muted'),
    brand: useColor('brand'),
    onBrand: useColor('surface'),
    warning: useColor('warning'),
    danger: useColor('danger'),
  }
  const isDark = variant === 'caregiver'
  return { ...(isDark ? palette.nightCall : light), isDark }
}

export function CallCard({ look, children }: { look: CallLook; children: ReactNode }) {
  if (!look.isDark) return <Card className="gap-3">{children}</Card>
  return (
    <View className="gap-3 rounded-2xl p-4" style={{ backgroundColor: look.card }}>
      {children}
    </View>
  )
}
