import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import type { StandingTip } from './standing-tip'

const TONES = {
  info: { box: 'bg-info-soft', text: 'text-info', button: 'bg-info' },
  warning: { box: 'bg-warning-soft', text: 'text-warning', button: 'bg-warning' },
  brand: { box: 'bg-brand-soft', text: 'text-brand', button: 'bg-brand' },
}

export function StatusBanner({ tip }: { tip?: StandingTip }) {
  const router = useSafeRouter()
  if (!tip) return null
  const { tone, icon, text, action } = tip
  const look = TONES[tone]
  return (
    <View className={`mx-4 mt-3 flex-row items-center gap-2.5 rounded-2xl px-3 ${look.box}`}>
      <Icon name={icon} tone={tone} size={16} />
      <Text className={`flex-1 py-2.5 ${look.text}`}>{text}</Text>
      {action ? (
        <Press onPress={() => router.push(action.path)} className="justify-center">
          <View className={`rounded-full px-3 py-1.5 ${look.button}`}>
            <Text className="font-semibold text-surface">{action.label}</Text>
          </View>
        </Press>
      ) : null}
    </View>
  )
}
