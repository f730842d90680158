import type { ReactNode } from 'react'
import { View } from 'react-native'
import type { StatusEntry } from '../status/status'
import { Card } from './card'
import type { IconName } from './icon/glyphs'
import { Icon } from './icon/icon'
import { StatusPill } from './status-pill'
import { Text } from './text'

type Props = { icon?: IconName; title: string; badge?: StatusEntry | false; children?: ReactNode }

export function DetailCard({ icon, title, badge, children }: Props) {
  return (
    <Card className="gap-2.5">
      <View className="flex-row items-center gap-2">
        {icon ? <Icon name={icon} tone="brand" /> : null}
        <Text role="heading" className="flex-1 text-lead font-bold">
          {title}
        </Text>
        {badge ? <StatusPill status={badge} /> : null}
      </View>
      {children}
    </Card>
  )
}

/** A name on the left, and what it comes to on the right. */
export function NamedValue({ name, children }: { name: string; children: ReactNode }) {
  return (
    <View className="flex-row items-start justify-between gap-3">
      <Text className="shrink text-muted">{name}</Text>
      {children}
    </View>
  )
}
