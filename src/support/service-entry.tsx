import { type ReactNode, useState } from 'react'
import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { ServiceDetailPanel } from './service-detail-panel'

type Item = NonNullable<Parameters<typeof ServiceDetailPanel>[0]['item']>
type Meta = Parameters<typeof ServiceDetailPanel>[0]['meta']

type Props = {
  role: 'family' | 'caregiver'
  /** What a screen reader says of the button; its face is the caller's. */
  label: string
  contextType?: string
  contextId?: string | number
  contextTitle?: string
  prefill?: string
  convScene?: string
  serviceItem?: (Item & { item_meta?: Meta }) | null
  className?: string
  children: ReactNode
}

/** Opens the assistant about one thing; what that consists of can be read below. */
export function ServiceEntry({ role, label, serviceItem, className, children, ...context }: Props) {
  const router = useSafeRouter()
  const [expanded, setExpanded] = useState(false)
  return (
    <View>
      <Press
        label={label}
        onPress={() => router.push(`/${role}/chat`, chatRoute(context))}
        className={className}
      >
        {children}
      </Press>
      {serviceItem ? (
        <ServiceDetailPanel
          meta={serviceItem.item_meta}
          item={serviceItem}
          expanded={expanded}
          onToggle={() => setExpanded(!expanded)}
        />
      ) : null}
    </View>
  )
}

type Context = Pick<Props, 'contextType' | 'contextId' | 'contextTitle' | 'prefill' | 'convScene'>

const chatRoute = ({ contextType, contextId, contextTitle, prefill, convScene }: Context) => ({
  ...(contextType && { contextType }),
  ...(contextId !== undefined && contextId !== '' && { contextId: String(contextId) }),
  ...(contextTitle && { contextTitle }),
  ...(prefill && { prefill }),
  convScene: convScene || sceneOf(contextType),
})

const SCENES = new Map([
  ['mall', 'mall'],
  ['order', 'order'],
  ['housekeeping', 'service'],
  ['catalog', 'service'],
])

const sceneOf = (contextType = '') => SCENES.get(contextType) ?? 'chat'

type OrderProps = Pick<Props, 'role'> & {
  order: { order_no?: string; items_snapshot?: Props['serviceItem'][] }
}

/** Gives what the assistant is opened with for an order. */
export const aboutOrder = ({ order_no }: OrderProps['order']) => ({
  contextTitle: `订单 ${order_no}`,
  prefill: `我想咨询订单 ${order_no} 的相关问题`,
  convScene: 'order',
})

/** Leads to customer service from the end of an order's page, in both apps. */
export function OrderServiceEntry({ role, order }: OrderProps) {
  return (
    <ServiceEntry
      role={role}
      label="联系客服"
      {...aboutOrder(order)}
      serviceItem={order.items_snapshot?.[0]}
      className="h-12 flex-row items-center justify-center gap-2 rounded-full border border-brand bg-surface"
    >
      <Icon name="headset" tone="brand" size={18} />
      <Text className="text-lead font-semibold text-brand">联系客服</Text>
    </ServiceEntry>
  )
}
