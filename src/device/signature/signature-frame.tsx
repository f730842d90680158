import type { ReactNode, Ref } from 'react'
import { View, type ViewProps } from 'react-native'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'

export interface SignatureHandle {
  clear: () => void
  /** The handwriting as a PNG data URL; null without any, or when it cannot be drawn. */
  toDataURL: () => Promise<string | null>
}

export interface SignaturePadProps {
  ref?: Ref<SignatureHandle>
  /** True with each stroke that begins, false when the pad is cleared. */
  onInkChange?: (hasInk: boolean) => void
}

export const INK = { color: palette.signatureInk, width: 2.5 }
export const PNG_URL = 'data:image/png;base64,'

type FrameProps = ViewProps & { isEmpty: boolean; children: ReactNode }

export function SignatureFrame({ isEmpty, children, ...touches }: FrameProps) {
  return (
    <View
      {...touches}
      aria-label="手写签名区"
      className="h-[220px] overflow-hidden rounded-2xl border border-neutral-soft bg-white"
    >
      {children}
      {isEmpty ? (
        <View className="pointer-events-none absolute inset-0 items-center justify-center">
          <Text className="text-muted">请在框内手写签名</Text>
        </View>
      ) : null}
    </View>
  )
}
