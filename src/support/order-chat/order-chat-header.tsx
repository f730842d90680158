import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { BackButton } from '@/session/back-button'
import type { CallSide } from '../calls/call-record'
import { PrivacyDialButton } from '../calls/privacy-dial-button'
import type { OrderChatThread } from './order-chat-thread'

type Props = {
  orderId: number
  side: CallSide
  thread?: OrderChatThread
  isUnconfigured: boolean
  onCall: () => void
}

export function OrderChatHeader({ orderId, side, thread, isUnconfigured, onCall }: Props) {
  const isCallable = thread?.trtc?.canCall === true
  return (
    <View className="min-h-[86px] flex-row items-center gap-2 py-2 pr-3 pl-4">
      <BackButton />
      <View className="min-w-0 flex-1 gap-0.5">
        <View className="flex-row flex-wrap items-center gap-x-2">
          <Text role="heading" aria-level={1} className="shrink text-title font-bold">
            {thread?.peer?.name || '对方'}
          </Text>
          <Tag text={side === 'family' ? '护理员' : '家属'} tone="success" />
        </View>
        <View className="flex-row items-center gap-1">
          <Icon name="lock" tone="muted" size={11} />
          <Text className="shrink text-small text-muted">
            隐私保护中 ｜ {thread?.peer?.phone || '****'}
          </Text>
        </View>
      </View>
      {thread?.closed === true ? null : (
        <View className="flex-row items-start gap-1.5">
          <View className="items-center gap-0.5">
            <Press
              label="语音通话"
              onPress={onCall}
              className={`size-11 items-center justify-center rounded-xl ${isCallable ? 'bg-brand' : 'bg-line'}`}
            >
              <Icon name="phone" tone={isCallable ? 'surface' : 'muted'} size={18} />
            </Press>
            {isUnconfigured ? <StatusPill status={{ text: '待配置', tone: 'warning' }} /> : null}
          </View>
          <PrivacyDialButton mode="icon" variant="family" orderId={orderId} role={side} />
        </View>
      )}
    </View>
  )
}
