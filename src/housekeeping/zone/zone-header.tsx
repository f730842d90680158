import { useIsFocused } from 'expo-router'
import { useEffect } from 'react'
import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { storedJson } from '@/core/storage/stored-json'
import { IconButton } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text, TextInput } from '@/core/ui/text'
import { useCurrentCity } from '@/device/city/current-city'
import { useServiceCity } from '@/device/city/service-city'
import { CityDialogs } from '@/family/home/city-dialogs'
import { useCityChoice } from '@/family/home/use-city-choice'
import { PageHeader } from '@/session/page-header'
import { cityLine, historyWith } from './zone-rules'

const HISTORY_KEY = 'qinghe_hk_search_history_v1'

async function remember(term: string) {
  if (term) await storedJson.set(HISTORY_KEY, historyWith(term, await storedJson.get(HISTORY_KEY)))
}

type Props = { text: string; onChangeText: (text: string) => void }

export function ZoneHeader({ text, onChangeText }: Props) {
  const router = useSafeRouter()
  return (
    <View>
      <PageHeader title="家政服务专区" />
      <View className="px-4 pb-2">
        <CityLine />
        <View className="-mr-2 flex-row items-center gap-1">
          <View className="h-11 flex-1 flex-row items-center gap-2 rounded-full border border-edge bg-surface pl-4">
            <Icon name="magnifying-glass" tone="muted" size={16} />
            <TextInput
              aria-label="搜索家政服务"
              placeholder="油烟机清洗"
              returnKeyType="search"
              value={text}
              onChangeText={onChangeText}
              onSubmitEditing={() => void remember(text.trim())}
              className="h-11 min-w-0 flex-1 web:outline-none"
            />
            {text ? (
              <IconButton
                icon="circle-xmark"
                label="清空"
                tone="muted"
                onPress={() => onChangeText('')}
              />
            ) : null}
          </View>
          <IconButton
            icon="headset"
            label="联系客服"
            tone="brand"
            onPress={() => router.push('/family/chat', { convScene: 'service' })}
          />
        </View>
      </View>
    </View>
  )
}

function CityLine() {
  const current = useCurrentCity()
  const choice = useCityChoice(current)
  const { text, isKnown } = cityLine(current, useServiceCity().cityName)
  const { ensure } = current
  const isFocused = useIsFocused()
  useEffect(() => {
    if (isFocused) void ensure()
  }, [isFocused, ensure])

  return (
    <>
      <Press
        label={`城市：${text}`}
        onPress={choice.open}
        className="-mt-2 flex-row items-center gap-1.5 self-start"
      >
        <Icon name="location-dot" tone="brand" size={14} />
        <Text className="font-semibold">{text}</Text>
        {isKnown ? <Icon name="chevron-down" tone="muted" size={11} /> : null}
      </Press>
      <CityDialogs current={current} choice={choice} loginFor={['使用地图定位']} />
    </>
  )
}
