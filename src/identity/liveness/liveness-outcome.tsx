import type { ReactNode } from 'react'
import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'

/** How long a pass is shown before its screen goes back, in ms. */
export const PASSED_SHOWN_MS = 1500

const GROUNDS = { brand: 'bg-line', success: 'bg-success-soft', danger: 'bg-danger-soft' }

type Props = {
  icon: IconName
  tone: keyof typeof GROUNDS
  title: string
  text: string
  children?: ReactNode
}

/** Says how a check stands, as the whole of a page. */
export function LivenessOutcome({ icon, tone, title, text, children }: Props) {
  return (
    <View
      role={tone === 'danger' ? 'alert' : 'status'}
      className="grow justify-center gap-6 px-6 pb-20"
    >
      <View className="items-center gap-3">
        <View className={`h-24 w-24 items-center justify-center rounded-full ${GROUNDS[tone]}`}>
          <Icon name={icon} tone={tone} size={44} />
        </View>
        <Text role="heading" className="text-center text-headline font-bold">
          {title}
        </Text>
        <Text className="text-center text-lead text-muted">{text}</Text>
      </View>
      {children}
    </View>
  )
}

export function LivenessPassed({ count }: { count: number }) {
  const title = `动作核验 ×${count} 全部通过`
  return <LivenessOutcome icon="check" tone="success" title={title} text="核身已完成，正在返回…" />
}
