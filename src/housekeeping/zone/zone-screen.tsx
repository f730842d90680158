import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { allOf, QueryView } from '@/core/query/query-view'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Chevron } from '@/core/ui/row'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { useOfferPlace } from '@/device/city/offer-place'
import { zoneBlocks, zoneItems } from '../housekeeping-requests'
import { InquirySheet } from '../inquiry-sheet'
import { useLiveQuery } from '../use-live-query'
import { ZoneBanners } from './zone-banners'
import { ZoneHeader } from './zone-header'
import { BlockGrid, SearchResults } from './zone-lists'

/** The way into housekeeping, for families and guests. */
export function FamilyHousekeepingScreen() {
  const place = useOfferPlace()
  const zone = allOf({
    items: useLiveQuery(zoneItems(place)),
    blocks: useLiveQuery(zoneBlocks(place)),
  })
  const [text, setText] = useState('')
  const [isAsking, setAsking] = useState(false)
  const term = text.trim()

  return (
    <Screen>
      <ZoneHeader text={text} onChangeText={setText} />
      <ScrollView
        keyboardShouldPersistTaps="handled"
        contentContainerClassName="gap-3 px-4 pt-1 pb-8"
      >
        <StaffGuide onAsk={() => setAsking(true)} />
        <ButlerCard />
        <ZoneBanners />
        <QueryView query={zone}>
          {({ items: { list }, blocks }) =>
            term ? (
              <SearchResults term={term} items={list} blocks={blocks} />
            ) : (
              <BlockGrid items={list} blocks={blocks} />
            )
          }
        </QueryView>
      </ScrollView>
      {isAsking && <InquirySheet onClose={() => setAsking(false)} />}
    </Screen>
  )
}

function StaffGuide({ onAsk }: { onAsk: () => void }) {
  const router = useSafeRouter()
  return (
    <Card flush className="flex-row items-center pr-3">
      <Press onPress={() => router.push('/family/hk-staff')} className="flex-1 py-3.5 pr-1 pl-4">
        <Text className="font-bold">您想找什么样的家政服务？</Text>
        <View className="flex-row items-center gap-1">
          <Text className="shrink text-caption text-muted">为您推荐认证家政服务人员</Text>
          <Chevron />
        </View>
      </Press>
      <Button small label="免费咨询" onPress={onAsk} />
    </Card>
  )
}

function ButlerCard() {
  const router = useSafeRouter()
  return (
    <Press
      onPress={() => router.push('/family/chat', { scene: 'housekeeping', convScene: 'service' })}
      className="flex-row items-center gap-3 rounded-2xl bg-brand-deep px-4 py-3"
    >
      <Icon name="shield-heart" tone="warning-line" size={24} />
      <View className="flex-1">
        <Text className="font-bold text-white">晴禾管家 24 小时为您服务</Text>
        <Text className="text-caption text-white">服务前中后全程护航</Text>
      </View>
      <View className="flex-row items-center gap-1">
        <Text className="text-caption font-semibold text-white">问题咨询</Text>
        <Chevron tone="surface" />
      </View>
    </Press>
  )
}
