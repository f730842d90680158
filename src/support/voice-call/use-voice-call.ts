import { useIsFocused, useNavigation } from 'expo-router'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { ApiError } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { reloadShown } from '@/core/query/query-client'
import { asFlag, asId, asNumber, asText } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { useNewest } from '@/core/use-newest'
import { useTicker } from '@/core/use-ticker'
import { askMicrophone } from '@/device/recorder/microphone-access'
import {
  createTrtcSession,
  isTrtcSdkAvailable,
  type TrtcEvent,
  type TrtcSession,
} from '@/device/voice-room'
import type { CallSide } from '../calls/call-record'
import { sideName } from '../calls/call-texts'
import { postMessage } from '../order-chat/order-chat-requests'
import type { OrderChatThread } from '../order-chat/order-chat-thread'
import type { RoomPass } from './call-session'
import { endCall, startCall } from './voice-call-requests'

export interface VoiceCall {
  state:
    | 'idle'
    | 'requesting'
    | 'connecting'
    | 'ringing'
    | 'connected'
    | 'mock'
    | 'failed'
    | 'ended'
  failure?: string
  room?: number
  /** How long the user has been in the room, in whole seconds. */
  elapsed: number
  isMuted: boolean
  isSpeakerOn: boolean
  isRecorded?: boolean
  isPeerPresent?: boolean
  /** Whether the peer has kept the caller waiting for long. */
  isUnanswered?: boolean
}

const IDLE: VoiceCall = { state: 'idle', elapsed: 0, isMuted: false, isSpeakerOn: true }
const NO_ANSWER_SECONDS = 30

/** The parameters with which the chat is opened for a call that was accepted. */
const ACCEPTED = {
  autoJoin: asFlag,
  joinRoomId: asText,
  joinUserId: asText,
  joinUserSig: asText,
  joinSdkAppId: asNumber,
  joinReal: asFlag,
  joinSessionId: asId,
  joinRecording: asFlag,
}

function refusalText(reason: string | undefined, unconfigured: string) {
  if (reason === 'unconfigured') return unconfigured
  return reason === 'closed' ? '该订单已结束，无法发起通话' : '通话暂不可用，请稍后重试'
}

type Options = { orderId: number; side: CallSide; thread?: OrderChatThread }

/**
 * Leads the in-app call of an order chat. It uses no `useAction`: a hang-up overtakes the start.
 */
export function useVoiceCall({ orderId, side, thread }: Options) {
  const [call, setCall] = useState(IDLE)
  const held = useRef<{ isOn?: true; session?: TrtcSession; callId?: number }>({})
  const newest = useNewest()
  const change = (changes: Partial<VoiceCall>) => setCall((now) => ({ ...now, ...changes }))
  const fail = (failure?: string) => change({ state: 'failed', failure })

  useTicker(call.state === 'connected' && 1000, () =>
    setCall((now) => ({
      ...now,
      elapsed: now.elapsed + 1,
      ...(now.elapsed + 1 === NO_ANSWER_SECONDS && { isUnanswered: !now.isPeerPresent }),
    })),
  )

  function hear(event: TrtcEvent) {
    if (event.type === 'error') {
      console.warn('[trtc] 通话事件错误:', event.code, event.message)
      fail(`通话连接失败：${event.message}`)
    } else if (event.type === 'remote-left') change({ isPeerPresent: false })
    else change({ isPeerPresent: true, isUnanswered: false })
  }

  async function joinRoom(pass: RoomPass, state: 'connecting' | 'ringing') {
    const isWanted = newest.watch()
    const session = createTrtcSession()
    const roomId = Number(pass.roomId)
    held.current = { isOn: true, session, callId: asId(pass.callSessionId) }
    session.onEvent((event) => isWanted() && hear(event))
    change({ state, room: roomId, isRecorded: pass.recordingEnabled === true })
    await session.join({
      canCall: true,
      real: pass.real === true,
      sdkAppId: Number(pass.sdkAppId ?? 0),
      roomId,
      userId: String(pass.userId ?? ''),
      userSig: String(pass.userSig),
    })
    if (isWanted()) setCall((now) => (now.state === state ? { ...now, state: 'connected' } : now))
  }

  async function place(isWanted: () => boolean) {
    const mayListen = await askMicrophone()
    if (!isWanted()) return
    if (!mayListen) return fail('麦克风权限未授予，无法发起语音通话；请到系统设置中开启后重试')
    const answer = await startCall(orderId, side)
    const callId = asId(answer.callSessionId)
    if (!isWanted()) {
      // A call that was given up before the server had it must not ring on with nobody there.
      if (callId) await endCall(callId)
      return
    }
    if (answer.canCall !== true) {
      if (answer.reason !== 'rate_limited') {
        return fail(
          refusalText(answer.reason, '语音通话服务待配置（平台尚未完成 SDKAppID/密钥配置）'),
        )
      }
      void showAlert('暂不可通话', '通话发起过于频繁，请稍后再试')
      return fail()
    }
    if (!answer.roomId || !answer.userSig) return fail('暂不可通话：通话凭证未就绪，请稍后重试')

    const invitation = `【语音通话】${sideName(side)}邀请您进行应用内语音通话，请留意来电提醒`
    postMessage(side, orderId, invitation).then(reloadShown, () => {})
    if (answer.real === true) return joinRoom(answer, 'connecting')
    held.current.callId = callId
    const isRecorded = answer.recordingEnabled === true
    change({ state: 'mock', room: Number(answer.roomId), isRecorded })
  }

  async function handleCall() {
    if (thread?.closed === true || held.current.isOn) return
    if (thread?.trtc?.canCall !== true) {
      const unconfigured =
        '语音通话服务待配置：平台管理员尚未完成通话服务配置（SDKAppID/密钥），请稍后再试'
      return showAlert('暂不可通话', refusalText(thread?.trtc?.reason, unconfigured))
    }
    if (!isTrtcSdkAvailable()) {
      return showAlert('提示', '当前平台暂不支持应用内语音通话，请在手机 App 内使用')
    }
    held.current = { isOn: true }
    const isWanted = newest.begin()
    setCall({ ...IDLE, state: 'requesting' })
    await place(isWanted).catch((error) => {
      console.warn('[trtc] 建立通话失败:', error)
      if (isWanted()) fail(error instanceof ApiError ? error.message : undefined)
    })
  }

  /** Hands over what the call has held: nothing of it counts any more. */
  function letGo() {
    const had = held.current
    held.current = {}
    newest.begin()
    return had
  }

  async function hangup() {
    const { session, callId } = letGo()
    // A slow network must not hold the panel.
    setCall(call.elapsed > 0 ? { ...call, state: 'ended' } : IDLE)
    await session?.leave().catch(() => {})
    await session?.destroy().catch(() => {})
    if (callId) await endCall(callId)
  }

  const inFocus = useIsFocused()
  const cleanupCall = useEffectEvent(() => {
    letGo()
      .session?.destroy()
      .catch(() => {})
    setCall(IDLE)
  })
  useEffect(() => {
    if (inFocus) return () => cleanupCall()
  }, [inFocus])

  const accepted = useSafeSearchParams(ACCEPTED)
  const hasJoined = useRef(false)
  const navigation = useNavigation()
  const joinAccepted = useEffectEvent(() => {
    if (hasJoined.current) return
    hasJoined.current = true
    const isWanted = newest.begin()
    const pass = {
      callSessionId: accepted.joinSessionId,
      sdkAppId: accepted.joinSdkAppId,
      roomId: accepted.joinRoomId,
      userId: accepted.joinUserId,
      userSig: accepted.joinUserSig,
      real: accepted.joinReal,
      recordingEnabled: accepted.joinRecording,
    }
    // The pass holds for one call: a page that is loaded again must not join it once more.
    navigation.replaceParams({ id: String(orderId) } as never)
    joinRoom(pass, 'ringing').catch((error) => {
      console.warn('[trtc] 接听进房失败:', error)
      if (isWanted()) fail('接听后进房失败，请稍后重试')
    })
  })
  const isAccepted = accepted.autoJoin && !!accepted.joinRoomId && !!accepted.joinUserSig
  useEffect(() => {
    if (isAccepted) joinAccepted()
  }, [isAccepted])

  return {
    call,
    handleCall,
    hangup,
    closeEnded: () => setCall(IDLE),
    toggleMute() {
      change({ isMuted: !call.isMuted })
      quietly(() => held.current.session?.setMuted(!call.isMuted))
    },
    toggleSpeaker() {
      change({ isSpeakerOn: !call.isSpeakerOn })
      quietly(() => held.current.session?.setSpeaker(!call.isSpeakerOn))
    },
  }
}

function quietly(flip: () => void) {
  try {
    flip()
  } catch {
    // A switch that fails must not end the call.
  }
}
