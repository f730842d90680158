import { memo, type ReactNode } from 'react'
import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { ColorToken } from '@/core/ui/theme'
import { Control } from './control'
import { Labelled, type LabelProps, spokenName } from './field'

export type OnOffProps = {
  label: string
  value: boolean
  onChange: (value: boolean) => void
  disabled?: boolean
}

/** The bare switch, as in a table's row. `label` is only spoken; `text` stands beside it. */
export function Toggle(props: OnOffProps & { text?: string; risky?: boolean }) {
  const { label, value, onChange, disabled, text, risky } = props
  const track = value ? (risky ? 'bg-danger' : 'bg-brand') : 'bg-faint'
  return (
    <Control
      role="switch"
      label={label}
      aria-checked={value}
      disabled={disabled}
      onPress={() => onChange(!value)}
      className={`h-8 flex-row items-center gap-2 self-start rounded-md ${
        disabled ? 'opacity-50' : 'hover:opacity-80'
      }`}
    >
      <View className={`h-5 w-9 rounded-full p-0.5 web:transition-colors ${track}`}>
        <View
          className={`h-4 w-4 rounded-full bg-white web:transition-transform ${
            value ? 'translate-x-4' : ''
          }`}
        />
      </View>
      {text ? <Text className="text-caption">{text}</Text> : null}
    </Control>
  )
}

/** A switch under its label, as high as the fields beside it: `{...form.choice('enabled')}`. */
function SwitchFieldBody(props: OnOffProps & LabelProps & { text?: string }) {
  return (
    <Labelled {...props}>
      <Toggle {...props} />
    </Labelled>
  )
}

export const SwitchField = memo(SwitchFieldBody) as typeof SwitchFieldBody

/**
 * The width of a tick box's press. It overhangs by its margins: held to its parent's bare width,
 * its last character would wrap.
 */
const OWN_WIDTH = 'self-start web:max-w-[calc(100%+12px)]'

/**
 * A tick box with its words, and a quieter `note` under them. All of it can be pressed.
 * With `end`, which stands at the far side, it is a row of a list.
 */
export function CheckField(props: OnOffProps & { note?: string; end?: ReactNode }) {
  const { label, note, end, value, onChange, disabled } = props
  return (
    <Control
      role="checkbox"
      label={label}
      aria-checked={value}
      disabled={disabled}
      onPress={() => onChange(!value)}
      className={`-mx-1.5 flex-row gap-2 rounded-md p-1.5 ${end ? '' : OWN_WIDTH} ${
        disabled ? 'opacity-50' : 'hover:bg-ink/5'
      }`}
    >
      <View
        className={`mt-0.5 h-4 w-4 items-center justify-center rounded border ${
          value ? 'border-brand bg-brand' : 'border-muted bg-surface'
        }`}
      >
        {value ? <Icon name="check" tone="surface" size={10} /> : null}
      </View>
      <View className="shrink">
        <Text className="text-caption">{label}</Text>
        {note ? <Text className="text-small text-muted">{note}</Text> : null}
      </View>
      {end ? <Text className="ml-auto text-caption text-muted">{end}</Text> : null}
    </Control>
  )
}

type Option<Key> = { key: Key; label: string; note?: string; disabled?: boolean }

type OptionsProps<Key> = LabelProps & { choices: readonly Option<Key>[]; disabled?: boolean }

type ChoiceProps<Key> = Omit<OptionsProps<Key>, 'choices'> & {
  choices: readonly (Option<Key> & { icon?: IconName; tone?: ColorToken })[]
  value: Key | null | undefined
  onChange: (key: Key) => void
  /** Puts each choice on a line of its own, with its `note`: for records, such as accounts. */
  stacked?: boolean
}

/** One of a few, all in sight; choices with a `note` become cards. For many, take `Select`. */
function ChoiceFieldBody<Key extends string | number | boolean>(props: ChoiceProps<Key>) {
  const { choices, value, onChange, disabled, stacked } = props
  return (
    <Labelled {...props}>
      <View role="radiogroup" aria-label={spokenName(props)} className="flex-row flex-wrap gap-2">
        {choices.map(({ key, label, note, icon, tone, disabled: isOff = disabled }) => {
          const isOn = key === value
          return (
            <Control
              key={String(key)}
              role="radio"
              label={label}
              aria-checked={isOn}
              disabled={isOff}
              onPress={() => onChange(key)}
              className={`min-h-8 max-w-full rounded-md border px-3 ${
                stacked
                  ? 'w-full flex-row flex-wrap items-center gap-x-2 py-2'
                  : note
                    ? 'min-w-40 flex-1 py-2'
                    : icon
                      ? 'flex-row items-center gap-1.5'
                      : 'justify-center'
              } ${isOn ? 'border-brand bg-brand-soft' : 'border-edge bg-surface'} ${
                isOff ? 'opacity-50' : 'hover:border-brand'
              }`}
            >
              {icon ? <Icon name={icon} tone={tone} size={14} /> : null}
              <Text className={`text-caption ${isOn ? 'text-brand' : ''}`}>{label}</Text>
              {note ? <Text className="text-small text-muted">{note}</Text> : null}
              {stacked && isOn ? (
                <View className="ml-auto">
                  <Icon name="check" tone="brand" size={12} />
                </View>
              ) : null}
            </Control>
          )
        })}
      </View>
    </Labelled>
  )
}

export const ChoiceField = memo(ChoiceFieldBody) as typeof ChoiceFieldBody

type ChecksProps<Key> = OptionsProps<Key> & {
  value: readonly Key[]
  onChange: (keys: Key[]) => void
}

/** Any of several, as tick boxes. The keys keep the order in which they were ticked. */
function ChecksFieldBody<Key extends string | number>(
  props: ChecksProps<Key> & { columns?: number },
) {
  const { choices, value, onChange, disabled, columns } = props
  const cell = columns ? ({ width: `${100 / columns}%`, paddingRight: 8 } as const) : undefined
  return (
    <Labelled {...props}>
      <View
        role="group"
        aria-label={spokenName(props)}
        className={`flex-row flex-wrap ${columns ? '' : 'gap-x-5'}`}
      >
        {choices.map(({ key, ...choice }) => (
          <View key={key} className="max-w-full" style={cell}>
            <CheckField
              disabled={disabled}
              {...choice}
              value={value.includes(key)}
              onChange={(isOn) =>
                onChange(isOn ? [...value, key] : value.filter((one) => one !== key))
              }
            />
          </View>
        ))}
      </View>
    </Labelled>
  )
}

export const ChecksField = memo(ChecksFieldBody) as typeof ChecksFieldBody

/** A `ChecksField` for many short words, which tick boxes would scatter. */
function ChipsFieldBody<Key extends string | number>(props: ChecksProps<Key>) {
  const { choices, value, onChange, disabled } = props
  return (
    <Labelled {...props}>
      <View role="group" aria-label={spokenName(props)} className="flex-row flex-wrap gap-1.5">
        {choices.map(({ key, label, disabled: isOff = disabled }) => {
          const isOn = value.includes(key)
          return (
            <Control
              key={key}
              role="checkbox"
              label={label}
              aria-checked={isOn}
              disabled={isOff}
              onPress={() => onChange(isOn ? value.filter((one) => one !== key) : [...value, key])}
              className={`h-7 justify-center rounded-md border px-2.5 ${
                isOn ? 'border-brand bg-brand' : 'border-edge bg-surface'
              } ${isOff ? 'opacity-50' : 'hover:border-brand'}`}
            >
              <Text className={`text-caption ${isOn ? 'text-surface' : ''}`}>{label}</Text>
            </Control>
          )
        })}
      </View>
    </Labelled>
  )
}

export const ChipsField = memo(ChipsFieldBody) as typeof ChipsFieldBody
