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
import { useAuth } from '@/session/auth-context'
import { GuestGate } from '@/session/guest-gate'
import { PageHeader } from '@/session/page-header'
import { ClaimSheet } from './claim-sheet'
import { CouponCard } from './coupon-card'
import { familyCoupons } from './coupon-requests'
import { COUPON_TABS, type CouponTab, tabOf } from './coupon-rules'
import { useClaim } from './use-claim'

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
  const [isSheetOpen, setSheetOpen] = useState(false)
  const { claiming, claim } = useClaim()
  const now = Date.now()
  const label = COUPON_TABS.find(({ key }) => key === tab)?.label
  return (
    <View className="flex-1">
      <PageHeader title="优惠券中心">
        <Button small kind="soft" icon="gift" label="领券中心" onPress={() => setSheetOpen(true)} />
      </PageHeader>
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
      {isSheetOpen ? (
        <ClaimSheet
          onClose={() => setSheetOpen(false)}
          claiming={claiming}
          onClaim={(id) => void claim(id)}
        />
      ) : null}
    </View>
  )
}

// Its list scrolls by itself.
Coupons.screenRole = 'list' as const
