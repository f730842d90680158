import { View } from 'react-native'
import { Control, Inline, Line } from '@/console/kit'
import { Icon } from '@/core/ui/icon/icon'
import { GRANT_EFFECT, GRANT_TYPES, type GrantType } from './grant-form'

/** One card for each kind of direct grant. */
export function GrantEntries({ onOpen }: { onOpen: (type: GrantType) => void }) {
  return GRANT_TYPES.map((type) => (
    <Control
      key={type.key}
      onPress={() => onOpen(type)}
      className="flex-row items-center gap-3 rounded-lg border border-line bg-surface px-4 py-3 hover:border-brand"
    >
      <View className="h-8 w-8 items-center justify-center rounded-md bg-brand-soft">
        <Icon name="city" tone="brand" size={15} />
      </View>
      <View className="flex-1 gap-0.5">
        <Inline>
          <Line strong>{type.label}</Line>
          <Line quiet tone="brand">
            {type.hint}
          </Line>
        </Inline>
        <Line quiet>{GRANT_EFFECT}</Line>
      </View>
      <Icon name="chevron-right" tone="muted" size={13} />
    </Control>
  ))
}
