import { useState } from 'react'
import { failureText } from '@/core/api/api'
import { confirmAsync } from '@/core/dialogs/dialog-bus'
import { useNewest } from '@/core/use-newest'
import { useTicker } from '@/core/use-ticker'
import type { CallSide, PrivacyDialSession } from './call-record'
import { dial, hangUp } from './call-requests'

export interface PrivacyCall extends Pick<PrivacyDialSession, 'xNumber' | 'callId'> {
  state: 'idle' | 'dialing' | 'connected' | 'failed' | 'ended'
  /** When the line connected, by the device's clock. */
  since?: number
  /** How long they have talked, in whole seconds. */
  elapsed: number
  failure?: string
}

const IDLE: PrivacyCall = { state: 'idle', elapsed: 0 }

const CONSENT = {
  real: '本次通话将被录音，用于服务质量保障与纠纷处理。请确认您已了解并同意录音告知。',
  simulated:
    '本次通话将被录音。联调模式下为模拟记录，不会产生真实外呼与真实通话录音。请确认您已了解并同意。',
}

export const isLive = ({ state }: PrivacyCall) => state === 'dialing' || state === 'connected'

interface Options {
  orderId: number
  role: CallSide
  isSimulation: boolean
  onRecordChanged?: () => void
}

/** Begins and ends a call. The call itself runs between the phones: its progress is not known. */
export function usePrivacyDial({ orderId, role, isSimulation, onRecordChanged }: Options) {
  const [call, setCall] = useState(IDLE)
  // No `useAction`: a hang-up overtakes its dial, and the next dial need not wait for either.
  const newest = useNewest()

  // The seconds come from the clock: timers rest while the phone's own call screen covers the app.
  useTicker(call.state === 'connected' && 1000, () => {
    const elapsed = Math.round((Date.now() - (call.since ?? Date.now())) / 1000)
    setCall((now) => (now.state === 'connected' ? { ...now, elapsed } : now))
  })

  async function end(callId: PrivacyCall['callId']) {
    await hangUp(orderId, callId).catch(() => {})
    onRecordChanged?.()
  }

  async function handlePress() {
    if (call.state !== 'idle') return
    const text = isSimulation ? CONSENT.simulated : CONSENT.real
    if (!(await confirmAsync('录音告知', text, '我已了解并同意', '取消'))) return
    const isWanted = newest.begin()
    setCall({ state: 'dialing', elapsed: 0 })
    const { placed, failure } = await placeCall(orderId, role)
    if (!isWanted()) {
      // A call that was ended before the line had it must not ring on with nobody there.
      if (placed?.callId) await end(placed.callId)
      return
    }
    setCall(placed ?? { state: 'failed', elapsed: 0, failure })
    if (placed) onRecordChanged?.()
  }

  function handleHangup() {
    if (!isLive(call)) return
    newest.begin()
    // The call is over whatever the line answers: a slow network must not hold the panel.
    setCall({ ...call, state: 'ended' })
    void end(call.callId)
  }

  function closePanel() {
    setCall(IDLE)
    onRecordChanged?.()
  }

  return { call, handlePress, handleHangup, closePanel }
}

async function placeCall(
  orderId: number,
  role: CallSide,
): Promise<{ placed?: PrivacyCall; failure?: string }> {
  try {
    const { xNumber, callId, status } = await dial(orderId, role)
    const call = { xNumber, callId, elapsed: 0 }
    if (status === 'connected')
      return { placed: { ...call, state: 'connected', since: Date.now() } }
    if (status === 'waiting' || status === 'dialing') {
      return { placed: { ...call, state: 'dialing' } }
    }
    return { placed: { ...call, state: 'failed', failure: '呼叫未能建立，请稍后重试' } }
  } catch (error) {
    return { failure: failureText(error, '呼叫发起失败，请稍后重试') }
  }
}
