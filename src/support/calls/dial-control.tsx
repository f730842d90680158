import { View } from 'react-native'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { CallCard, type CallLook, useCallLook } from './call-look'
import type { CallSide } from './call-record'
import { lineStatus } from './call-requests'
import { DialPanel } from './dial-panel'
import { usePrivacyDial } from './use-privacy-dial'

const TITLE = '一键拨号（隐私号）'
const CLOSED = '当前订单状态暂不支持拨号'

type Wording = { label: string; isBlocked?: boolean; hint?: string; badge?: string }

const WORDINGS = {
  closed: { isBlocked: true, label: CLOSED, hint: CLOSED, badge: '暂不可拨' },
  line: {
    isBlocked: true,
    label: '线路未开通',
    hint: '线路未开通，请联系平台开通',
    badge: '未开通',
  },
  simulation: {
    label: TITLE,
    hint: '联调模式：当前为模拟通话（非真实外呼），仅用于功能验收演示',
    badge: '模拟',
  },
  open: { label: TITLE },
} satisfies Record<string, Wording>

interface Props {
  orderId: number
  role: CallSide
  variant?: CallSide
  /** Whether the order no longer allows contact. */
  closed?: boolean
  mode?: 'card' | 'icon'
  /** Called after a dial's answer, a hang-up and the closing of the panel. */
  onRecordChanged?: () => void
}

export function DialControl({ variant, closed = false, mode = 'card', ...order }: Props) {
  // The line counts as open while nothing is known of it: the dial will tell.
  const { data: line } = useScreenQuery(lineStatus)
  const isSimulation = line?.mock === true
  const { call, handlePress, handleHangup, closePanel } = usePrivacyDial({ ...order, isSimulation })
  const look = useCallLook(variant)
  const ofLine = line?.enabled === false ? 'line' : isSimulation ? 'simulation' : 'open'
  const Trigger = mode === 'card' ? DialCard : DialIcon
  return (
    <>
      <Trigger
        {...WORDINGS[closed ? 'closed' : ofLine]}
        look={look}
        onPress={() => void handlePress()}
      />
      {call.state === 'idle' ? null : (
        <DialPanel
          call={call}
          look={look}
          isSimulation={isSimulation}
          onHangup={handleHangup}
          onClose={closePanel}
        />
      )}
    </>
  )
}

type TriggerProps = Wording & { look: CallLook; onPress: () => void }

function DialCard({ label, isBlocked = false, hint, badge, look, onPress }: TriggerProps) {
  const ink = isBlocked ? look.muted : look.onBrand
  return (
    <CallCard look={look}>
      {/* The button takes a line of its own on a phone, where the two do not fit side by side. */}
      <View className="flex-row flex-wrap items-center gap-3">
        <View className="max-w-full grow flex-row items-center gap-2.5">
          <Icon name="shield-halved" color={look.brand} size={20} />
          <View className="shrink">
            <Text role="heading" className="text-lead font-bold" style={{ color: look.ink }}>
              {TITLE}
            </Text>
            <Text className="text-caption" style={{ color: look.muted }}>
              平台代呼 · 中间号转接 · 真实手机号零暴露
            </Text>
          </View>
        </View>
        <Press label={label} disabled={isBlocked} onPress={onPress} className="grow">
          <View
            className="h-12 flex-row items-center justify-center gap-2 rounded-full px-4"
            style={{ backgroundColor: isBlocked ? look.line : look.brand }}
          >
            <Icon name="phone" color={ink} size={15} />
            <Text className="font-semibold" style={{ color: ink }}>
              {label}
            </Text>
            {badge && !isBlocked ? <StatusPill status={{ text: badge, tone: 'warning' }} /> : null}
          </View>
        </Press>
      </View>
      {hint ? <Text style={{ color: isBlocked ? look.muted : look.warning }}>{hint}</Text> : null}
    </CallCard>
  )
}

function DialIcon({ label, isBlocked = false, badge, look, onPress }: TriggerProps) {
  return (
    <View className="items-center gap-0.5">
      <Press label={label} disabled={isBlocked} onPress={onPress}>
        <View
          className="size-11 items-center justify-center rounded-xl"
          style={{ backgroundColor: isBlocked ? look.line : look.brand }}
        >
          <Icon name="shield-halved" color={isBlocked ? look.muted : look.onBrand} size={18} />
        </View>
      </Press>
      {badge ? (
        <StatusPill status={{ text: badge, tone: isBlocked ? 'danger' : 'warning' }} />
      ) : null}
    </View>
  )
}
