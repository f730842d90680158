import { View } from 'react-native'
import { safeToast } from '@/core/toast/toast'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import type { OAuthChannel, SocialChannel } from './channels'

type Props = {
  channels: SocialChannel[]
  running: OAuthChannel | null
  onOAuth: (channel: OAuthChannel) => void
}

export function SocialButtons({ channels, running, onOAuth }: Props) {
  if (channels.length === 0) return null
  return (
    <View className="gap-2">
      <View className="flex-row items-center gap-3">
        <View className="h-px flex-1 bg-edge" />
        <Text className="text-muted">其他登录方式</Text>
        <View className="h-px flex-1 bg-edge" />
      </View>
      <View className="flex-row justify-center gap-10">
        {channels.map(({ key, name, icon, color, oauth }) => {
          const isRunning = oauth !== undefined && oauth === running
          return (
            <Press
              key={key}
              label={`${name}登录`}
              disabled={oauth !== undefined && running !== null && !isRunning}
              busy={isRunning}
              onPress={() => (oauth ? onOAuth(oauth) : safeToast('info', `${name}登录即将开通`))}
              className={`min-w-14 items-center gap-0.5 ${isRunning ? 'opacity-55' : ''}`}
            >
              <View
                className="size-11 items-center justify-center rounded-full"
                style={{ backgroundColor: color }}
              >
                {isRunning ? (
                  <Spinner tone="surface" />
                ) : (
                  <Icon name={icon} tone="surface" size={24} />
                )}
              </View>
              <Text>{name}</Text>
            </Press>
          )
        })}
      </View>
    </View>
  )
}
