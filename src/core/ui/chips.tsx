import { ScrollView, View } from 'react-native'
import { Press } from './press'
import { Text } from './text'

type Choice<K extends string | number = string> = { key: K; label: string }

type Layout = {
  /** What is being chosen, for screen readers. */
  label: string
  /** One line that scrolls sideways, for filters; otherwise the chips wrap, as forms want them. */
  scroll?: boolean
}

type ChipsProps<K extends string | number> = Layout & {
  choices: readonly Choice<K>[]
  value: K | null
  onChange: (key: K) => void
}

/** One of several. */
export function Chips<K extends string | number>({
  choices,
  value,
  onChange,
  label,
  scroll,
}: ChipsProps<K>) {
  return (
    <ChipLine label={label} scroll={scroll} role="radiogroup">
      {choices.map((choice) => (
        <Chip
          key={choice.key}
          role="radio"
          label={choice.label}
          on={choice.key === value}
          onPress={() => onChange(choice.key)}
        />
      ))}
    </ChipLine>
  )
}

type MultiChipsProps<K extends string | number> = Layout & {
  choices: readonly Choice<K>[]
  values: readonly K[]
  onChange: (keys: K[]) => void
}

/** Any number of several, reported in the order of the choices. */
export function MultiChips<K extends string | number>({
  choices,
  values,
  onChange,
  label,
  scroll,
}: MultiChipsProps<K>) {
  const toggle = (key: K) =>
    onChange(choices.map((choice) => choice.key).filter((k) => values.includes(k) !== (k === key)))
  return (
    <ChipLine label={label} scroll={scroll} role="group">
      {choices.map((choice) => (
        <Chip
          key={choice.key}
          role="checkbox"
          label={choice.label}
          on={values.includes(choice.key)}
          onPress={() => toggle(choice.key)}
        />
      ))}
    </ChipLine>
  )
}

type ChipLineProps = Layout & { role: 'radiogroup' | 'group'; children: React.ReactNode }

function ChipLine({ label, scroll, role, children }: ChipLineProps) {
  if (!scroll) {
    return (
      <View role={role} aria-label={label} className="flex-row flex-wrap gap-x-2">
        {children}
      </View>
    )
  }
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      // A class would lose against the scroll view's own style in browsers.
      style={{ flexGrow: 0 }}
      contentContainerClassName="px-4"
    >
      <View role={role} aria-label={label} className="flex-row gap-2">
        {children}
      </View>
    </ScrollView>
  )
}

type ChipProps = { role: 'radio' | 'checkbox'; label: string; on: boolean; onPress: () => void }

function Chip({ role, label, on, onPress }: ChipProps) {
  return (
    <Press role={role} label={label} aria-checked={on} onPress={onPress} className="justify-center">
      <View
        className={`h-9 justify-center rounded-full border px-4 ${
          on ? 'border-brand bg-brand' : 'border-[#C7D6CF] bg-surface'
        }`}
      >
        <Text className={on ? 'font-semibold text-surface' : ''}>{label}</Text>
      </View>
    </Press>
  )
}
