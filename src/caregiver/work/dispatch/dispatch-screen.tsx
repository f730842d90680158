import { Alert } from '@/core/dialogs/dialog-bus'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { EmptyView } from '@/core/ui/state-views'
import { OfferCard } from '../order-card/offer-card'
import { PoolPage } from '../order-card/pool-page'
import { caregiverDispatches } from '../order-card/pool-requests'
import { useAccept } from '../order-card/use-accept'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'
import { usePoolPoll } from '../order-card/use-pool-poll'

const WORDS = {
  guest: '游客浏览中：系统派单池可见，登录并完成实名认证后即可接单',
  inReview: '资质审核中：审核通过后系统才会向您派单',
  unverified: '未实名认证：可浏览派单池，认证后才能接单',
}

/** The orders that the platform has chosen this caregiver for, which wait for a yes or a no. */
export function CgDispatchScreen() {
  const { isLoaded } = useCaregiverLogin()
  const query = useScreenQuery({ ...caregiverDispatches(), enabled: isLoaded })
  usePoolPoll(caregiverDispatches(), Boolean(query.data?.canAccept))
  const { buttonOf } = useAccept({
    login: { title: '提示', text: '请先登录护理员账号，完成实名认证后即可接单' },
    reportsLocation: true,
    onAccepted: () => Alert.alert('接单成功', '请按时上门服务，可在「选单」页查看进行中行程'),
  })

  return (
    <PoolPage
      tone="navy"
      kicker="系统智能指派"
      title="自动派单"
      note="系统按片区、排班、资质三重校验指派，请及时确认"
      words={WORDS}
      query={query}
    >
      {({ pending }) =>
        pending?.length ? (
          pending.map((order) => (
            <OfferCard key={`dispatch-${order.id}`} order={order} accept={buttonOf(order)} />
          ))
        ) : (
          <EmptyView text="暂无待确认的指派单" hint="系统派单后会第一时间通知您" />
        )
      }
    </PoolPage>
  )
}
