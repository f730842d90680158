import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Control } from './control'
import { Input } from './field'

type Props = { placeholder: string; value: string; onChange: (text: string) => void }

/** Narrows rows that are at hand with each letter. What the backend searches takes `SearchField`. */
export function QuickSearch({ placeholder, value, onChange }: Props) {
  const clear = (
    <Control label="清除搜索" onPress={() => onChange('')} className="rounded-full p-1.5">
      <Icon name="circle-xmark" tone="muted" size={14} />
    </Control>
  )
  return (
    <View className="w-72 max-w-full">
      <Input
        label={placeholder}
        placeholder={placeholder}
        icon="magnifying-glass"
        autoComplete="off"
        value={value}
        onChangeText={onChange}
        // Inside a form, Enter would save it.
        onSubmitEditing={undefined}
        suffix={value ? clear : null}
      />
    </View>
  )
}
