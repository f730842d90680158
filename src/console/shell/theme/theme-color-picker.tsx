import { useState } from 'react'
import { View } from 'react-native'
import { Button, Control, Input } from '@/console/kit'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import {
  type AdminTheme,
  DEFAULT_ADMIN_THEME,
  isDark,
  THEME_COLOR_FIELDS,
  type ThemeKey,
} from './admin-theme'
import { isValidColor } from './color-math'
import { ColorWell } from './color-well'

type PickerProps = {
  theme: AdminTheme
  onChange: (key: ThemeKey, color: string) => void
  onResetField: (key: ThemeKey) => void
}

export function ThemeColorPicker({ theme, onChange, onResetField }: PickerProps) {
  return (
    <View>
      {THEME_COLOR_FIELDS.map(({ key, ...field }) => (
        <ThemeColorSection
          key={key}
          {...field}
          value={theme[key]}
          resetValue={DEFAULT_ADMIN_THEME[key]}
          onChange={(color) => onChange(key, color)}
          onReset={() => onResetField(key)}
        />
      ))}
    </View>
  )
}

type SectionProps = {
  label: string
  hint: string
  value: string
  presets: string[]
  resetValue: string
  onChange: (color: string) => void
  onReset: () => void
}

const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase()

function ThemeColorSection({
  label,
  hint,
  value,
  presets,
  resetValue,
  onChange,
  onReset,
}: SectionProps) {
  /** The text while it is being typed; else the field shows the value. */
  const [typed, setTyped] = useState<string>()
  const isValid = isValidColor(typed ?? value)

  // Each valid text has been handed on as it was typed: leaving only shows what became of it.
  const finish = () => setTyped(undefined)
  function type(text: string) {
    setTyped(text)
    if (isValidColor(text)) onChange(text.trim())
  }

  return (
    <View
      role="group"
      aria-label={label}
      className="flex-row flex-wrap items-center gap-x-3 gap-y-2 border-t border-line py-3"
    >
      <View className="min-w-52 flex-1 gap-0.5">
        <Text className="text-caption font-semibold">{label}</Text>
        <Text className="text-small text-muted">{hint}</Text>
      </View>
      <View className="w-[198px] flex-row gap-1.5">
        {presets.map((color) => {
          const isChosen = isSame(color, value)
          return (
            <Control
              key={color}
              role="radio"
              label={`${label} ${color}`}
              aria-checked={isChosen}
              onPress={() => onChange(color)}
              className={`h-7 w-7 items-center justify-center rounded-md ${
                isChosen ? 'border-2 border-brand' : 'border border-edge hover:border-brand'
              }`}
            >
              <View className="absolute inset-0 rounded" style={{ backgroundColor: color }} />
              {isChosen ? (
                <View>
                  <Icon
                    name="check"
                    size={12}
                    color={isDark(color) ? palette.white : palette.black}
                  />
                </View>
              ) : null}
            </Control>
          )
        })}
      </View>
      <ColorWell label={`${label}取色器`} value={value} onChange={onChange} />
      <View className="w-32">
        <Input
          label={`${label}色值`}
          value={typed ?? value}
          maxLength={7}
          autoCorrect={false}
          error={isValid ? undefined : '非法'}
          onChangeText={type}
          onBlur={finish}
          onSubmitEditing={finish}
          suffix={
            <Text className={`text-small ${isValid ? 'text-muted' : 'text-danger'}`}>
              {isValid ? 'HEX' : '非法'}
            </Text>
          }
        />
      </View>
      <Button kind="text" label="恢复默认" disabled={isSame(value, resetValue)} onPress={onReset} />
    </View>
  )
}
