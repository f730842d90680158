import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { colors } from '@/core/ui/theme'

const LIGHT = {
  isDark: false,
  text: 'text-ink',
  note: 'text-muted',
  warning: 'text-warning',
  line: 'border-line',
  soft: 'bg-brand-soft',
  accent: colors.brand,
  /** What is written on the accent. */
  onAccent: colors.surface,
  grey: colors.muted,
}

const DARK = {
  isDark: true,
  text: 'text-white',
  note: 'text-[#A9BDB3]',
  warning: 'text-[#FBBF24]',
  line: 'border-[#24443A]',
  soft: 'bg-[#1D3D31]',
  accent: '#4ECB93',
  onAccent: '#0B1F17',
  grey: '#A9BDB3',
}

export type CallLook = typeof LIGHT | typeof DARK

/** The family's screens are light, the caregiver's trip is dark. */
export const lookOf = (variant?: string): CallLook => (variant === 'caregiver' ? DARK : LIGHT)

export function CallCard({ look, children }: { look: CallLook; children: ReactNode }) {
  if (look.isDark) return <View className="gap-3 rounded-2xl bg-[#122A21] p-4">{children}</View>
  return <Card className="gap-3">{children}</Card>
}
