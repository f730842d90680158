import { useState } from 'react'
import { View } from 'react-native'
import { asOneOf } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Screen } from '@/core/ui/screen'
import { Tabs } from '@/core/ui/tabs'
import { useAuth } from '@/session/auth-context'
import { GuestGate } from '@/session/guest-gate'
import { PageHeader } from '@/session/page-header'
import { ConsultTickets } from './consult-tickets'
import type { OrderFilter } from './order-requests'
import { PaidOrders } from './paid-orders'

const PARTS = [
  { key: 'orders', label: '付费订单', icon: 'clipboard-list' },
  { key: 'consult', label: '咨询工单', icon: 'headset' },
] as const satisfies { key: string; label: string; icon: IconName }[]

type Part = (typeof PARTS)[number]['key']

const PARAMS = { tab: asOneOf('consult') }

/** All that a family has ordered or asked for. */
export function OrdersPage() {
  const { token } = useAuth()
  const { tab } = useSafeSearchParams(PARAMS)
  const [part, setPart] = useState<Part>(tab ?? 'orders')
  const [filter, setFilter] = useState<OrderFilter>('all')

  if (!token) {
    return (
      <Screen>
        <GuestGate role="family" title="登录后查看我的订单" />
      </Screen>
    )
  }
  return (
    <Screen>
      <PageHeader isTab title="服务订单" />
      <View className="px-4 pb-2">
        <Tabs tabs={PARTS} value={part} onChange={setPart} />
      </View>
      {part === 'orders' ? <PaidOrders filter={filter} onFilter={setFilter} /> : <ConsultTickets />}
    </Screen>
  )
}
