import { View } from 'react-native'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import type { CityNotice } from './home-city'

type Props = { notices: CityNotice[]; onAction: Record<'locate' | 'choose', () => void> }

export const CityNotices = ({ notices, onAction }: Props) =>
  notices.map(({ key, title, text, action }) => (
    <View
      key={key}
      role="status"
      className="mx-4 mt-3 flex-row items-center gap-2 rounded-2xl border border-warning-line bg-warning-soft px-3"
    >
      <View className="flex-1 py-2">
        <Text className="font-semibold text-warning">{title}</Text>
        {text ? <Text className="text-warning">{text}</Text> : null}
      </View>
      {action && (
        <Press onPress={onAction[action.does]} className="justify-center pl-2">
          <Text className="font-bold text-brand">{action.label}</Text>
        </Press>
      )}
    </View>
  ))
