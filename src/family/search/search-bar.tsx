import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { TextInput } from '@/core/ui/text'
import { BackButton } from '@/session/back-button'

const HINT = '搜索服务、套餐、活动、商品'

type Props = {
  text: string
  onType: (text: string) => void
  onSearch: () => void
  /** Searches by the keyboard, which knows itself whether it stays. */
  onEnter: () => void
}

export function SearchBar({ text, onType, onSearch, onEnter }: Props) {
  return (
    <View className="min-h-16 flex-row items-center gap-1.5 pr-2 pl-4">
      <BackButton />
      <View className="h-11.5 min-w-0 flex-1 flex-row items-center gap-1.5 rounded-full border border-brand bg-surface pl-3">
        <Icon name="magnifying-glass" tone="muted" size={15} />
        <TextInput
          autoFocus
          aria-label={HINT}
          placeholder={HINT}
          value={text}
          onChangeText={onType}
          onSubmitEditing={onEnter}
          returnKeyType="search"
          autoCorrect={false}
          className="h-full min-w-0 flex-1 py-0 web:outline-none"
        />
        {text ? (
          <Press label="清空" onPress={() => onType('')} className="items-center justify-center">
            <Icon name="circle-xmark" tone="muted" size={16} />
          </Press>
        ) : null}
      </View>
      <Button small kind="plain" label="搜索" onPress={onSearch} />
    </View>
  )
}
