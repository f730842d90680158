import type { ComponentProps } from 'react'
import { View } from 'react-native'
import { fmtSeconds } from '@/core/format/format'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Spinner } from '@/core/ui/spinner'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { CallSide } from '../calls/call-record'
import { CallBox } from './call-box'
import type { useVoiceCall, VoiceCall } from './use-voice-call'

type Voice = ReturnType<typeof useVoiceCall>

type Props = { voice: Voice; side: CallSide; peerName: string }

export function CallPanel({ voice, side, peerName }: Props) {
  const { call } = voice
  if (call.state === 'idle') return null
  const { title, tone = '', notes } = statusOf(call)
  return (
    <CallBox
      layer="sheet"
      badge={call.state === 'mock' ? '应用内通话 · 联调模式' : '应用内语音通话（隐私保护）'}
      peer={{ name: peerName, isFamily: side !== 'family' }}
      onClose={call.state === 'ended' ? voice.closeEnded : voice.hangup}
      buttons={buttonsOf(voice).map((button, at) => (
        <View key={at} className="flex-1">
          <Button tight {...button} />
        </View>
      ))}
    >
      {call.isRecorded ? (
        <StatusPill status={{ text: '本次通话将被录音', tone: 'warning' }} />
      ) : null}
      <View className="flex-row items-center gap-2">
        <Mark state={call.state} />
        <Text
          // A running clock would be read out every second.
          aria-live={call.state === 'connected' ? 'off' : 'polite'}
          className={`shrink text-center text-lead font-semibold tabular-nums ${tone}`}
        >
          {title}
        </Text>
      </View>
      {notes.map((note) => (
        <Text key={note} className="text-center text-muted">
          {note}
        </Text>
      ))}
    </CallBox>
  )
}

function Mark({ state }: Pick<VoiceCall, 'state'>) {
  if (state === 'failed') return <Icon name="triangle-exclamation" tone="warning" size={18} />
  if (state === 'ended') return <Icon name="circle-check" tone="brand" size={18} />
  return state === 'connected' || state === 'mock' ? null : <Spinner size={18} />
}

const REMINDED = ['已向对方发送接听提醒（对方 30 秒内未接听将记为未接来电）']

function statusOf(call: VoiceCall): { title: string; tone?: string; notes: string[] } {
  const room = call.room || '…'
  const time = fmtSeconds(call.elapsed)
  switch (call.state) {
    case 'connecting':
      return { title: `正在接通房间 ${room}，请稍候`, notes: REMINDED }
    case 'ringing':
      return { title: `已接听 · 正在进入房间 ${room}`, notes: REMINDED }
    case 'connected': {
      const notes = [`RTC 端到端加密 · 不经电话网 · 房间 ${room}`]
      if (call.isPeerPresent) return { title: `通话中 ${time}`, tone: 'text-brand', notes }
      if (call.isUnanswered) notes.push('对方暂未接听：可继续等待，或挂断后改发文字消息提醒对方')
      return { title: `等待对方接听… ${time}`, tone: 'text-warning', notes }
    }
    case 'mock':
      return {
        title: `联调模式 · 房间 ${room}`,
        notes: [
          '通话凭证链路已验证通过（双方进入同一房间即可互通话）',
          'dev 环境未配置真实 TRTC 密钥；平台在后台完成 SDKAppID/SecretKey 配置后即可真实进房互通',
        ],
      }
    case 'failed':
      return { title: '暂不可通话', notes: [call.failure || '通话建立失败，请稍后重试'] }
    case 'ended':
      return {
        title: '通话已结束',
        notes: [`通话时长 ${time}`, '通话记录已留存（双方身份脱敏展示）'],
      }
    default:
      return { title: '正在发起通话…', notes: REMINDED }
  }
}

function buttonsOf(voice: Voice): ComponentProps<typeof Button>[] {
  const { state, isMuted, isSpeakerOn } = voice.call
  const hangUp = { label: '挂断', kind: 'destructive', onPress: voice.hangup } as const
  if (state === 'ended') return [{ label: '关闭', onPress: voice.closeEnded }]
  if (state === 'failed') return [{ label: '关闭', onPress: voice.hangup }]
  if (state === 'mock') return [{ ...hangUp, label: '结束联调' }]
  // The button to hang up is there also while the call is set up: not every phone has a back key.
  if (state !== 'connected') return [hangUp]
  const kindOf = (isOn: boolean) => (isOn ? 'primary' : 'quiet')
  return [
    { label: isMuted ? '已静音' : '静音', kind: kindOf(isMuted), onPress: voice.toggleMute },
    {
      label: isSpeakerOn ? '免提中' : '免提',
      kind: kindOf(isSpeakerOn),
      onPress: voice.toggleSpeaker,
    },
    hangUp,
  ]
}
