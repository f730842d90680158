import { useState } from 'react'
import { View } from 'react-native'
import { Press } from './press'
import { Strip } from './strip'
import { Text } from './text'

type Key = string | number

type ChipsProps<K extends Key> = {
  choices: readonly { key: K; label: string }[]
  /** What is being chosen, for screen readers. */
  label: string
  /** One line that scrolls sideways, for filters; otherwise the chips wrap, as forms want them. */
  scroll?: boolean
  /**
   * The chip that is in sight from the start of a scrolling line, as one that a link has chosen.
   */
  reveal?: K
}

/** Lets one of several be chosen. */
export function Chips<K extends Key>({
  value,
  onChange,
  ...line
}: ChipsProps<K> & { value: K | null; onChange: (key: K) => void }) {
  return <ChipLine {...line} chip="radio" isOn={(key) => key === value} onPress={onChange} />
}

/** Lets any number of several be chosen, reported in the order of the choices. */
export function MultiChips<K extends Key>({
  values,
  onChange,
  ...line
}: ChipsProps<K> & { values: readonly K[]; onChange: (keys: K[]) => void }) {
  const toggle = (key: K) =>
    onChange(line.choices.map((one) => one.key).filter((k) => values.includes(k) !== (k === key)))
  return <ToggleChips {...line} values={values} onToggle={toggle} />
}

/** Lets any number of several be chosen, for a caller who keeps the list in a way of its own. */
export function ToggleChips<K extends Key>({
  values,
  onToggle,
  ...line
}: ChipsProps<K> & { values: readonly K[]; onToggle: (key: K) => void }) {
  return (
    <ChipLine {...line} chip="checkbox" isOn={(key) => values.includes(key)} onPress={onToggle} />
  )
}

type ChipLineProps<K extends Key> = ChipsProps<K> & {
  chip: 'radio' | 'checkbox'
  isOn: (key: K) => boolean
  onPress: (key: K) => void
}

function ChipLine<K extends Key>({
  choices,
  label,
  scroll = false,
  reveal,
  chip,
  isOn,
  onPress,
}: ChipLineProps<K>) {
  const [startAt, setStartAt] = useState<number>()
  const line = (
    <View
      role={chip === 'radio' ? 'radiogroup' : 'group'}
      aria-label={label}
      className={`flex-row gap-x-2 ${scroll ? '' : 'flex-wrap'}`}
    >
      {choices.map(({ key, label: text }) => (
        <Chip
          key={key}
          role={chip}
          label={text}
          on={isOn(key)}
          onPress={() => onPress(key)}
          onPlaced={key === reveal ? (x) => setStartAt(Math.max(0, x - 120)) : undefined}
        />
      ))}
    </View>
  )
  if (!scroll) return line
  return (
    <Strip startAt={startAt} contentContainerClassName="px-4">
      {line}
    </Strip>
  )
}

type ChipProps = {
  role: 'radio' | 'checkbox'
  label: string
  on: boolean
  onPress: () => void
  onPlaced?: (x: number) => void
}

function Chip({ role, label, on, onPress, onPlaced }: ChipProps) {
  return (
    <Press
      role={role}
      label={label}
      aria-checked={on}
      onPress={onPress}
      onLayout={onPlaced && (({ nativeEvent }) => onPlaced(nativeEvent.layout.x))}
      className="justify-center"
    >
      <View
        className={`h-9 justify-center rounded-full border px-4 ${
          on ? 'border-brand bg-brand' : 'border-edge bg-surface'
        }`}
      >
        <Text className={on ? 'font-semibold text-surface' : ''}>{label}</Text>
      </View>
    </Press>
  )
}
