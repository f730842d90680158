import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { Text, TextInput } from '@/core/ui/text'
import { Hint } from './booking-section'

type Props = {
  title: string
  /** The name of whom the note is about. */
  aside?: string
  value: string
  onChange: (text: string) => void
  placeholder: string
  note: string
}

/** Takes a few words for the caregiver. */
export function NoteCard({ title, aside, value, onChange, placeholder, note }: Props) {
  return (
    <Card className="gap-2">
      <View className="flex-row flex-wrap items-baseline justify-between gap-x-3">
        <Text className="font-semibold">{title}</Text>
        {aside ? <Hint>{aside}</Hint> : null}
      </View>
      <TextInput
        multiline
        aria-label={title}
        value={value}
        onChangeText={onChange}
        placeholder={placeholder}
        textAlignVertical="top"
        className="min-h-20 rounded-xl border border-edge px-3 py-2.5 web:resize-none web:outline-brand"
      />
      <Hint>{note}</Hint>
    </Card>
  )
}
