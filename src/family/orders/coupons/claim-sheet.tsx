import { View } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Button } from '@/core/ui/button'
import { Sheet } from '@/core/ui/sheet'
import { EmptyView, LoadingView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { CouponCard } from './coupon-card'
import { claimableCoupons } from './coupon-requests'
import { NOT_YET, offerOf } from './coupon-rules'

type Props = {
  onClose: () => void
  /** The id of the template whose claim is under way. */
  claiming: number | undefined
  onClaim: (id: number) => void
}

export function ClaimSheet({ onClose, claiming, onClaim }: Props) {
  const query = useScreenQuery(claimableCoupons)
  return (
    <Sheet visible title="领券中心" onClose={onClose}>
      <QueryView query={query} loading={<LoadingView text="加载中…" />}>
        {(templates) =>
          templates.length === 0 ? (
            <EmptyView icon="gift" text="暂无可领取的优惠券" />
          ) : (
            <View className="gap-3 px-4 pt-1 pb-2">
              <Text className="text-caption text-muted">{NOT_YET}</Text>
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
                      onPress={() => onClaim(template.id)}
                    />
                  </CouponCard>
                )
              })}
            </View>
          )
        }
      </QueryView>
    </Sheet>
  )
}
