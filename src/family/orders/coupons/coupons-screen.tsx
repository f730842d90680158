import { useState } from 'react'
import { FlatList, View } from 'react-native'
import { fmtDate } from '@/core/format/format'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Chips } from '@/core/ui/chips'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'
import { BookingHeader } from '@/family/booking/booking-header'
import { useAuth } from '@/session/auth-context'
import { GuestGate } from '@/session/guest-gate'
import { ClaimSheet } from './claim-sheet'
import { CouponCard } from './coupon-card'
import { familyCoupons } from './coupon-requests'
import { COUPON_TABS, type CouponTab, tabOf } from './coupon-rules'

const PAGE = '#F2F7F4'

/** The coupons of the family, and those that it can still claim. */
export function FamilyCouponsScreen() {
  const { token } = useAuth()
  return (
    <Screen backgroundColor={PAGE}>
      {token ? (
        <Coupons />
      ) : (
        <GuestGate
          role="family"
          icon="ticket"
          title="登录后查看优惠券"
          desc="登录后可领取和查看我的优惠券"
        />
      )}
    </Screen>
  )
}

function Coupons() {
  const router = useSafeRouter()
  const coupons = useScreenQuery(familyCoupons)
  const pull = usePull(coupons)
  const [tab, setTab] = useState<CouponTab>('usable')
  const [isClaiming, setClaiming] = useState(false)
  const now = Date.now()
  const label = COUPON_TABS.find(({ key }) => key === tab)?.label
  return (
    <View className="flex-1">
      <BookingHeader title="优惠券中心">
        <Button small kind="soft" icon="gift" label="领券中心" onPress={() => setClaiming(true)} />
      </BookingHeader>
      <View className="px-4 py-1">
        <Chips label="优惠券状态" choices={COUPON_TABS} value={tab} onChange={setTab} />
      </View>
      <FlatList
        className="flex-1"
        contentContainerClassName="px-4 pt-2 pb-4 gap-3"
        data={coupons.data?.filter((coupon) => tabOf(coupon, now) === tab)}
        keyExtractor={({ id }) => String(id)}
        renderItem={({ item }) => (
          <CouponCard
            title={item.title}
            amount={item.amount}
            condition="满额可用"
            notes={[`有效期至 ${fmtDate(item.expire_at)}`]}
            isOver={tab !== 'usable'}
          >
            {tab === 'usable' ? (
              <Button small kind="soft" label="去使用" onPress={() => router.push('/')} />
            ) : null}
          </CouponCard>
        )}
        ListEmptyComponent={
          coupons.data ? <EmptyView icon="ticket" text={`暂无${label}优惠券`} /> : <SkeletonCards />
        }
        refreshControl={<RefreshControl {...pull} />}
      />
      {isClaiming ? (
        <ClaimSheet onClose={() => setClaiming(false)} onClaimed={() => coupons.refetch()} />
      ) : null}
    </View>
  )
}

// Its list scrolls by itself.
Coupons.screenRole = 'list' as const
