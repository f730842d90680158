import { useState } from 'react'
import { View } from 'react-native'
import { useSafeSearchParams } from '@/core/router/safe-router'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import { GuestGate } from '@/session/guest-gate'
import { ConsultTickets } from './consult-tickets'
import type { OrderFilter } from './order-requests'
import { PaidOrders } from './paid-orders'

const PAGE = '#F2F7F4'

const PARTS = [
  { key: 'orders', label: '付费订单', icon: 'clipboard-list' },
  { key: 'consult', label: '咨询工单', icon: 'headset' },
] as const satisfies { key: string; label: string; icon: IconName }[]

type Part = (typeof PARTS)[number]['key']

/** All that a family has ordered or asked for. */
export function OrdersPage() {
  const { token } = useAuth()
  const { tab } = useSafeSearchParams<{ tab: string }>()
  const [part, setPart] = useState<Part>(tab === 'consult' ? 'consult' : 'orders')
  const [filter, setFilter] = useState<OrderFilter>('all')

  if (!token) {
    return (
      <Screen backgroundColor={PAGE}>
        <GuestGate role="family" title="登录后查看我的订单" />
      </Screen>
    )
  }
  return (
    <Screen backgroundColor={PAGE}>
      <View className="gap-3 px-4 pt-3 pb-2">
        <Text role="heading" className="text-title font-bold">
          服务订单
        </Text>
        <PartSwitch part={part} onChange={setPart} />
      </View>
      {part === 'orders' ? <PaidOrders filter={filter} onFilter={setFilter} /> : <ConsultTickets />}
    </Screen>
  )
}

function PartSwitch({ part, onChange }: { part: Part; onChange: (part: Part) => void }) {
  return (
    <View role="tablist" className="flex-row rounded-full bg-surface p-1">
      {PARTS.map(({ key, label, icon }) => {
        const color = key === part ? '#FFFFFF' : '#9DB3AA'
        return (
          <Press
            key={key}
            role="tab"
            label={label}
            aria-selected={key === part}
            onPress={() => onChange(key)}
            className={`flex-1 flex-row items-center justify-center gap-2 rounded-full ${
              key === part ? 'bg-brand' : ''
            }`}
          >
            <Icon name={icon} color={color} size={15} />
            <Text className="font-semibold" style={{ color }}>
              {label}
            </Text>
          </Press>
        )
      })}
    </View>
  )
}
