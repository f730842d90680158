import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Control } from './control'
import { Input } from './field'

type Props = { placeholder: string; value: string; onChange: (text: string) => void }

type BoxProps = Props & { onClear?: () => void; onSubmit?: () => void }

/** The box of every search. Its cross empties it. */
export function SearchBox(props: BoxProps) {
  const { placeholder, value, onChange, onClear = () => onChange('') } = props
  return (
    <Input
      label={placeholder}
      placeholder={placeholder}
      icon="magnifying-glass"
      enterKeyHint="search"
      autoComplete="off"
      value={value}
      onChangeText={onChange}
      // The handler is set also where there is none to call: Enter would save a form around the
      // field.
      onSubmitEditing={props.onSubmit}
      suffix={
        value ? (
          <Control
            label="清空搜索"
            onPress={onClear}
            className="-mr-1 h-6 w-6 items-center justify-center rounded hover:bg-ink/10"
          >
            <Icon name="xmark" tone="muted" size={12} />
          </Control>
        ) : undefined
      }
    />
  )
}

/** Narrows rows that are at hand with each letter. What the backend searches takes `SearchField`. */
export const QuickSearch = (props: Props) => (
  <View className="w-72 max-w-full">
    <SearchBox {...props} />
  </View>
)
