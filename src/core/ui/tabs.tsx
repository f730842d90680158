import { View } from 'react-native'
import type { IconName } from './icon/glyphs'
import { Icon } from './icon/icon'
import { Press } from './press'
import { Text } from './text'

type Tab<K extends string> = { key: K; label: string; icon?: IconName; count?: number }

type Props<K extends string> = {
  tabs: readonly Tab<K>[]
  value: K
  onChange: (key: K) => void
  /** The chosen one stands in the brand's green, to be seen at a glance out of doors. */
  filled?: boolean
}

const PLAIN = { box: 'bg-surface', text: 'text-brand', tone: 'brand' } as const
const FILLED = { box: 'bg-brand', text: 'text-surface', tone: 'surface' } as const

/** Two to four parts of one screen, each an equal share of the width. */
export function Tabs<K extends string>({ tabs, value, onChange, filled }: Props<K>) {
  const chosen = filled ? FILLED : PLAIN
  return (
    <View role="tablist" className="flex-row rounded-full bg-line p-1">
      {tabs.map(({ key, label, icon, count }) => {
        const on = key === value
        return (
          <Press
            key={key}
            role="tab"
            label={count ? `${label}，${count}` : label}
            aria-selected={on}
            onPress={() => onChange(key)}
            className={`flex-1 flex-row items-center justify-center gap-1.5 rounded-full px-2 ${
              on ? chosen.box : ''
            }`}
          >
            {icon ? <Icon name={icon} tone={on ? chosen.tone : 'ink'} size={14} /> : null}
            <Text
              numberOfLines={1}
              className={`shrink ${on ? `font-semibold ${chosen.text}` : 'text-ink'}`}
            >
              {label}
            </Text>
            {count ? <Text className="text-caption">{count}</Text> : null}
          </Press>
        )
      })}
    </View>
  )
}
