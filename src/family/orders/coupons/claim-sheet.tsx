import { useState } from 'react'
import { View } from 'react-native'
import { messageOf } from '@/core/api/api'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Sheet } from '@/core/ui/sheet'
import { EmptyView, LoadingView } from '@/core/ui/state-views'
import { CouponCard } from './coupon-card'
import { claimableCoupons, claimCoupon } from './coupon-requests'
import { offerOf } from './coupon-rules'

type Props = {
  onClose: () => void
  /** Reads the family's own coupons again. */
  onClaimed: () => Promise<unknown>
}

export function ClaimSheet({ onClose, onClaimed }: Props) {
  const { data: templates, refetch } = useScreenQuery(claimableCoupons)
  const [claiming, setClaiming] = useState<number>()

  async function claim(id: number) {
    setClaiming(id)
    try {
      await claimCoupon(id)
      safeToast('success', '领取成功')
      await Promise.all([onClaimed(), refetch()])
    } catch (error) {
      safeToast('error', messageOf(error, '领取失败，请稍后重试'))
    } finally {
      setClaiming(undefined)
    }
  }

  return (
    <Sheet visible title="领券中心" onClose={onClose}>
      {!templates ? (
        <LoadingView text="加载中…" />
      ) : templates.length === 0 ? (
        <EmptyView icon="gift" text="暂无可领取的优惠券" />
      ) : (
        <View className="gap-3 px-4 pt-1 pb-2">
          {templates.map((template) => {
            const { condition, validity, quantity } = offerOf(template)
            const isClaiming = template.id === claiming
            return (
              <CouponCard
                key={template.id}
                title={template.title}
                amount={template.amount}
                condition={condition}
                notes={[validity, quantity]}
              >
                <Button
                  small
                  label={isClaiming ? '领取中' : '领取'}
                  disabled={isClaiming}
                  onPress={() => void claim(template.id)}
                />
              </CouponCard>
            )
          })}
        </View>
      )}
    </Sheet>
  )
}
