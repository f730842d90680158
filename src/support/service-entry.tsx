import { type ReactNode, useState } from 'react'
import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Press } from '@/core/ui/press'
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
