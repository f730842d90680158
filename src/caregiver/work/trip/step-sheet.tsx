import type { ComponentProps, ReactNode } from 'react'
import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Sheet } from '@/core/ui/sheet'
import { Text } from '@/core/ui/text'
import type { ColorToken } from '@/core/ui/theme'

type Props = {
  title: string
  children: ReactNode
  /** The button that takes the step. While it is busy the sheet stays. */
  confirm: ComponentProps<typeof Button>
  cancel: { label: string; testID?: string }
  onClose: () => void
}

/** What a step of the trip asks before it is taken. */
export function StepSheet({ title, children, confirm, cancel, onClose }: Props) {
  return (
    <Sheet
      visible
      title={title}
      onClose={() => confirm.busy || onClose()}
      footer={
        <>
          <Button large {...confirm} />
          <Button kind="plain" {...cancel} disabled={confirm.busy} onPress={onClose} />
        </>
      }
    >
      <View className="gap-3 px-5">{children}</View>
    </Sheet>
  )
}

type LeadProps = { icon: IconName; tone: ColorToken; text: string }

export function SheetLead({ icon, tone, text }: LeadProps) {
  return (
    <View className="flex-row gap-3">
      <View className="pt-0.5">
        <Icon name={icon} tone={tone} size={22} />
      </View>
      <Text className="flex-1">{text}</Text>
    </View>
  )
}

export function SheetTerms({ lines }: { lines: string[] }) {
  return (
    <View className="gap-2 rounded-xl bg-page p-3">
      {lines.map((line) => (
        <Text key={line}>{line}</Text>
      ))}
    </View>
  )
}
