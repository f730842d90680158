import { useNavigation } from 'expo-router'
import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { BottomBar } from '@/core/ui/bottom-bar'
import { Button } from '@/core/ui/button'
import { Screen } from '@/core/ui/screen'
import { useCurrentCity } from '@/device/city/current-city'
import { useOfferPlace } from '@/device/city/offer-place'
import { useCityId } from '@/device/city/service-city'
import { CLOSED_CITY } from '@/family/booking/problem'
import { PageHeader } from '@/session/page-header'
import { useAuthGate } from '@/session/use-auth-gate'
import type { HousekeepingItem } from '../housekeeping-item'
import { fetchProfiles, HOUSEKEEPING_CATEGORY, housekeepingItem } from '../housekeeping-requests'
import { InquirySheet } from '../inquiry-sheet'
import { bookLabel, isAgency } from '../item-labels'
import { ItemGone } from '../item-parts'
import { useItemId } from '../use-item-id'
import { useLiveQuery } from '../use-live-query'
import { picturesOf } from './item-facts'
import { Details, Gallery, Summary } from './item-sections'

/** One housekeeping service: to be booked, or asked about. */
export function FamilyHkItemScreen() {
  const query = useLiveQuery(housekeepingItem(useItemId(), useOfferPlace()))
  // Held as it was: a poll that takes the item away leaves the typed question alone.
  const [askedAbout, setAskedAbout] = useState<HousekeepingItem>()
  return (
    <Screen safeAreaEdges={['top', 'left', 'right']}>
      <PageHeader title="服务详情" fallback="/family/housekeeping" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-1 pb-6">
        <QueryView query={query}>
          {(item) =>
            item ? (
              <>
                <Gallery item={item} />
                <Summary item={item} />
                <Details item={item} />
              </>
            ) : (
              <ItemGone hint="看看专区内其他家政服务吧" />
            )
          }
        </QueryView>
      </ScrollView>
      {query.data && <Actions item={query.data} onAsk={setAskedAbout} />}
      {askedAbout && <InquirySheet item={askedAbout} onClose={() => setAskedAbout(undefined)} />}
    </Screen>
  )
}

type ActionsProps = { item: HousekeepingItem; onAsk: (item: HousekeepingItem) => void }

function Actions({ item, onAsk }: ActionsProps) {
  const router = useSafeRouter()
  const navigation = useNavigation()
  const { guardTrade } = useAuthGate('family')
  const { realCityUnauthorized } = useCurrentCity()
  const isServedElsewhere = useCityId() !== null
  const itemId = item.id

  // A list that cannot be read is no empty one: the family would describe its home a second time.
  const findProfile = useAction(fetchProfiles, {
    reload: false,
    failed: '档案加载失败',
    onDone([profile], type) {
      if (!navigation.isFocused()) return
      if (profile) router.push('/family/hk-booking', { itemId, profileId: profile.id })
      else router.push('/family/hk-profile', { type, itemId })
    },
  })

  async function book() {
    if (!(await guardTrade('预约家政服务')) || !navigation.isFocused()) return
    if (realCityUnauthorized && !isServedElsewhere) {
      return void showAlert(CLOSED_CITY.title, CLOSED_CITY.message)
    }
    const type = item.archive_type || 'none'
    const categoryId = item.category_id ?? HOUSEKEEPING_CATEGORY
    if (type === 'none') router.push('/family/hk-booking', { itemId })
    else if (type === 'elder_care') router.push('/family/booking', { itemId, categoryId })
    else await findProfile.run(type)
  }

  const askService = () =>
    router.push('/family/chat', {
      contextType: 'housekeeping',
      contextId: itemId,
      contextTitle: item.name,
      coverUrl: picturesOf(item)[0] ?? '',
      price: item.price,
      prefill: '这个服务包含什么？',
      convScene: 'service',
    })

  return (
    <BottomBar className="flex-row gap-3">
      <Button kind="soft" icon="headset" label="问客服" onPress={askService} />
      <View className="flex-1">
        <Button
          label={bookLabel(item)}
          busy={findProfile.isBusy}
          onPress={() => (isAgency(item) ? onAsk(item) : void book())}
        />
      </View>
    </BottomBar>
  )
}
