import { View } from 'react-native'
import type { IconName } from './icon/glyphs'
import { Icon } from './icon/icon'
import { Press } from './press'
import { Text } from './text'
import type { Tone } from './theme'
import { useTone } from './use-tone'

/** How one kind of saved records (accounts, invoice headers) shows. */
export type RecordKind = { label: string; icon: IconName; tone: Tone }

export function KindIcon({ kind }: { kind: Pick<RecordKind, 'icon' | 'tone'> }) {
  const { bg } = useTone(kind)
  return (
    <View
      className="h-11 w-11 items-center justify-center rounded-xl"
      style={{ backgroundColor: bg }}
    >
      <Icon name={kind.icon} tone={kind.tone} size={20} />
    </View>
  )
}

type Props<K extends string> = {
  kinds: Readonly<Record<K, RecordKind>>
  /** What is being chosen, for screen readers. */
  label: string
  value: K
  onChange: (key: K) => void
}

/** Lets one kind of record be chosen; all have equal shares of one line. */
export function KindChoice<K extends string>({ kinds, label, value, onChange }: Props<K>) {
  return (
    <View role="radiogroup" aria-label={label} className="flex-row flex-wrap gap-2">
      {(Object.keys(kinds) as K[]).map((key) => {
        const isOn = key === value
        return (
          <Press
            key={key}
            role="radio"
            label={kinds[key].label}
            aria-checked={isOn}
            onPress={() => onChange(key)}
            className={`grow flex-row items-center justify-center gap-1.5 rounded-full border px-2 ${
              isOn ? 'border-brand bg-brand' : 'border-edge bg-surface'
            }`}
          >
            <Icon name={kinds[key].icon} tone={isOn ? 'surface' : 'muted'} size={15} />
            <Text numberOfLines={1} className={isOn ? 'font-semibold text-surface' : ''}>
              {kinds[key].label}
            </Text>
          </Press>
        )
      })}
    </View>
  )
}
