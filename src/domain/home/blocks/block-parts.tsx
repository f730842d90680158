import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import type { HomeBlockLink } from './home-block'
import type { BlockHost } from './home-block-data'

type TapProps = {
  /** Where a tap leads. Without it there is nothing to tap. */
  to?: HomeBlockLink | null
  host: BlockHost
  /** Names the control for screen readers. Needed wherever the children are not plain text. */
  label?: string
  className?: string
  children: ReactNode
}

/** Leads somewhere when it is tapped, if the page that holds the block can follow links. */
export function Tap({ to, host: { preview, onNavigate }, className, ...rest }: TapProps) {
  if (!to) return <View className={className}>{rest.children}</View>
  return (
    <Press {...rest} disabled={preview} onPress={() => onNavigate?.(to)} className={className} />
  )
}

type HeadingProps = {
  title?: string
  subtitle?: string
  /** Where "全部" leads. */
  all?: HomeBlockLink
  host?: BlockHost
}

/** The line above a block. A block without a title has none. */
export function BlockHeading({ title, subtitle, all, host = {} }: HeadingProps) {
  if (!title) return null
  return (
    <View className={`flex-row items-center gap-2 ${all ? '' : 'pb-3'}`}>
      <Text role="heading" className="shrink text-lead font-bold">
        {title}
      </Text>
      <Text numberOfLines={1} className="flex-1 pt-0.5 text-caption text-muted">
        {subtitle}
      </Text>
      {all && (
        <Tap to={all} host={host} label={all.label} className="justify-center pl-3">
          <Text className="text-caption text-muted">全部 &gt;</Text>
        </Tap>
      )}
    </View>
  )
}

/** Stands in place of a block that nobody has filled yet. */
export function UnsetBlock({ text }: { text: string }) {
  return (
    <View className="items-center rounded-2xl border border-dashed border-muted/40 px-4 py-7">
      <Text className="text-muted">{text}</Text>
    </View>
  )
}
