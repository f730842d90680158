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
}

/** Two to four parts of one screen, each an equal share of the width. */
export function Tabs<K extends string>({ tabs, value, onChange }: Props<K>) {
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
              on ? 'bg-brand' : ''
            }`}
          >
            {icon ? <Icon name={icon} tone={on ? 'surface' : 'ink'} size={14} /> : null}
            <Text
              numberOfLines={1}
              className={`shrink ${on ? 'font-semibold text-surface' : 'text-ink'}`}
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
