import { useState } from 'react'
import { FlatList, View } from 'react-native'
import { serverNow } from '@/core/api/server-clock'
import { fmtDate } from '@/core/format/format'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Chips } from '@/core/ui/chips'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import { GuestGate } from '@/session/guest-gate'
import { PageHeader } from '@/session/page-header'
import { ClaimSheet } from './claim-sheet'
import { CouponCard } from './coupon-card'
import { claimCoupon, familyCoupons } from './coupon-requests'
import { COUPON_TABS, type CouponTab, NOT_YET, tabOf } from './coupon-rules'

/** The coupons of the family, and those that it can still claim. */
export function FamilyCouponsScreen() {
  const { token } = useAuth()
  return (
    <Screen>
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
  // Held here: the sheet may be closed and opened again before a claim has ended.
  const claim = useAction(claimCoupon, {
    perInput: true,
    done: '领取成功',
    failed: { otherwise: '领取失败，请稍后重试' },
  })
  const now = serverNow()
  const label = COUPON_TABS.find(({ key }) => key === tab)?.label
  return (
    <View className="flex-1">
      <PageHeader title="优惠券中心">
        <Button small kind="soft" icon="gift" label="领券中心" onPress={() => setSheetOpen(true)} />
      </PageHeader>
      <View className="px-4 py-1">
        <Chips label="优惠券状态" choices={COUPON_TABS} value={tab} onChange={setTab} />
        {tab === 'usable' ? <Text className="pt-2 text-caption text-muted">{NOT_YET}</Text> : null}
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
          <QueryView query={coupons} loading={<SkeletonCards />}>
            {() => <EmptyView icon="ticket" text={`暂无${label}优惠券`} />}
          </QueryView>
        }
        refreshControl={<RefreshControl {...pull} />}
      />
      {isSheetOpen ? (
        <ClaimSheet
          onClose={() => setSheetOpen(false)}
          claiming={claim.input}
          onClaim={claim.run}
        />
      ) : null}
    </View>
  )
}

// Its list scrolls by itself.
Coupons.screenRole = 'list' as const
