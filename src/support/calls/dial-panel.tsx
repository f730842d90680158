import { View } from 'react-native'
import { fmtSeconds } from '@/core/format/format'
import { Entrance } from '@/core/overlay/entrance'
import { Overlay } from '@/core/overlay/overlay-host'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { CallCard, type CallLook } from './call-look'
import { maskX } from './call-texts'
import { isLive, type PrivacyCall } from './use-privacy-dial'

interface Props {
  call: PrivacyCall
  look: CallLook
  isSimulation: boolean
  onHangup: () => void
  onClose: () => void
}

export function DialPanel({ call, look, isSimulation, onHangup, onClose }: Props) {
  const isOn = isLive(call)
  const leave = isOn ? onHangup : onClose
  const badge = isSimulation ? '隐私号代呼 · 联调模式' : '隐私号代呼（隐私保护）'
  return (
    <Overlay layer="sheet" label="隐私号代呼" onClose={leave}>
      <Entrance from="faded" style={{ flex: 1, backgroundColor: palette.scrim }}>
        <View className="flex-1 items-center justify-center p-6">
          <View className="w-full max-w-[340px]">
            <CallCard look={look}>
              <View className="items-center gap-3 py-2">
                <StatusPill status={{ text: badge, tone: 'brand' }} />
                <View
                  className="my-1 size-20 items-center justify-center rounded-full"
                  style={{ backgroundColor: look.soft }}
                >
                  <Icon name="phone" color={isOn ? look.brand : look.muted} size={32} />
                </View>
                <View className="items-center gap-1">
                  <Text className="text-title font-bold" style={{ color: look.ink }}>
                    中间号 {maskX(call.xNumber)}
                  </Text>
                  <Text className="text-caption" style={{ color: look.muted }}>
                    通过中间号转接，不显示对方真实号码
                  </Text>
                </View>
                {isSimulation ? (
                  <StatusPill status={{ text: '模拟通话 · 非真实外呼', tone: 'warning' }} />
                ) : null}
                <Text
                  // A running clock would be read out every second.
                  aria-live={call.state === 'connected' ? 'off' : 'polite'}
                  className="text-center text-lead font-semibold tabular-nums"
                  style={{ color: call.state === 'failed' ? look.warning : look.ink }}
                >
                  {statusLine(call)}
                </Text>
              </View>
              <Press
                onPress={leave}
                className={`h-12 items-center justify-center rounded-full ${isOn ? 'bg-danger' : 'bg-brand'}`}
              >
                <Text className="text-lead font-semibold text-surface">
                  {isOn ? '结束通话' : '关闭'}
                </Text>
              </Press>
            </CallCard>
          </View>
        </View>
      </Entrance>
    </Overlay>
  )
}

function statusLine({ state, elapsed, failure }: PrivacyCall) {
  if (state === 'dialing') return '正在发起呼叫…'
  if (state === 'connected') return `通话中 ${fmtSeconds(elapsed)}`
  if (state === 'ended') return `已结束 · 通话时长 ${fmtSeconds(elapsed)}`
  return failure || '呼叫失败'
}
