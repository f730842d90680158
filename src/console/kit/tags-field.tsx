import { useState } from 'react'
import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { Control } from './control'
import { Input, Labelled, type LabelProps, spokenName } from './field'

type Props = LabelProps & {
  value: readonly string[]
  onChange: (tags: string[]) => void
  placeholder?: string
  /** How many there may be. */
  most?: number
  disabled?: boolean
}

/** Short words, each once. Enter adds what is typed, split at commas; so does leaving the field. */
export function TagsField(props: Props) {
  const { value, onChange, placeholder = '输入后按回车添加', most, disabled, error } = props
  const [text, setText] = useState('')
  function add() {
    const typed = text.split(/[,，、]/).map((tag) => tag.trim())
    if (typed.some(Boolean))
      onChange([...new Set([...value, ...typed.filter(Boolean)])].slice(0, most))
    setText('')
  }
  return (
    <Labelled {...props} beside={most ? `${value.length}/${most}` : undefined}>
      <Input
        label={spokenName(props)}
        placeholder={placeholder}
        error={error}
        editable={!disabled && value.length < (most ?? Infinity)}
        autoComplete="off"
        value={text}
        onChangeText={setText}
        onSubmitEditing={add}
        onBlur={add}
      />
      {value.length > 0 && (
        <RemovableTags value={value} onChange={(rest) => onChange(rest)} disabled={disabled} />
      )}
    </Labelled>
  )
}

/** The words of a `TagsField` alone, each with its cross. */
export function RemovableTags({
  value,
  onChange,
  disabled,
  icon,
}: Pick<Props, 'value' | 'disabled'> & {
  icon?: IconName
  onChange: (rest: string[], removed: string) => void
}) {
  return (
    <View className="flex-row flex-wrap gap-1.5">
      {value.map((tag) => (
        <View key={tag} className="h-6 max-w-full flex-row items-center rounded bg-brand-soft">
          {icon ? (
            <View className="-mr-1 pl-2">
              <Icon name={icon} tone="brand" size={12} />
            </View>
          ) : null}
          <Text numberOfLines={1} className={`shrink pl-2 text-small ${disabled ? 'pr-2' : ''}`}>
            {tag}
          </Text>
          {disabled ? null : (
            <Control
              label={`移除 ${tag}`}
              onPress={() =>
                onChange(
                  value.filter((one) => one !== tag),
                  tag,
                )
              }
              className="h-6 w-6 items-center justify-center rounded hover:bg-ink/10"
            >
              <Icon name="xmark" tone="muted" size={11} />
            </Control>
          )}
        </View>
      ))}
    </View>
  )
}
