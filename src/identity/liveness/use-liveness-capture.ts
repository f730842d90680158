import { useEffect, useEffectEvent, useState } from 'react'
import { useCountdown } from '@/core/use-countdown'
import { within } from '@/core/within'
import type { LivePicture } from '@/device/camera/selfie'
import { recordSelfie } from '@/device/camera/selfie-camera'
import type { MediaCaptureFile } from '@/device/upload/media-upload'
import { actionPrompt, codePrompt, introPrompt, SUBMITTING_PROMPT } from './liveness-actions'
import {
  resetLivenessSpeechQueue,
  speakLiveness,
  speakLivenessSerial,
  stopLivenessSpeech,
} from './liveness-speech'

const COUNTDOWN_SECONDS = 5
const INTRO_AFTER_MS = 350
const MAX_SECONDS = 30
const MOST_FAILURES = 3
/** How long there is to read the digits out, in ms: longer than for a nod. */
const CODE_GAP_MS = 3500

export type LivenessCaptureResult = { video: MediaCaptureFile }

export type CaptureStep =
  | { name: 'counting' | 'opening' | 'recorded' | 'cancelled' | 'denied' | 'failed' }
  /** A recording in the page; `prompt` is what the user is to do right now. */
  | { name: 'recording'; picture: LivePicture; prompt: string }

type Options = {
  actions: readonly string[]
  digitCode?: string | null
  canAskPerson: boolean
  onResult: (result: LivenessCaptureResult) => void
  onCancel: () => void
  onVoiceless: () => void
}

/** Leads through one capture: introduction, countdown, one video. It ends with its component. */
export function useLivenessCapture(options: Options) {
  const [step, setStep] = useState<CaptureStep>({ name: 'counting' })
  const { seconds, counting } = useCountdown(COUNTDOWN_SECONDS, { atOnce: true })

  const onVoiceless = useEffectEvent(options.onVoiceless)
  const intro = introPrompt(options.actions, options.digitCode)
  useEffect(() => {
    const say = () => speakLiveness(intro, { onUnavailable: () => onVoiceless() })
    const timer = setTimeout(say, INTRO_AFTER_MS)
    return () => {
      clearTimeout(timer)
      stopLivenessSpeech()
    }
  }, [intro])

  const begin = useEffectEvent((signal: AbortSignal) => capture(options, setStep, signal))
  const end = useEffectEvent((outcome: Outcome) => {
    if (typeof outcome === 'string') {
      setStep({ name: outcome })
      if (outcome === 'cancelled') options.onCancel()
      return
    }
    setStep({ name: 'recorded' })
    stopLivenessSpeech()
    void speakLiveness(SUBMITTING_PROMPT, { onUnavailable: options.onVoiceless })
    options.onResult({ video: outcome })
  })
  useEffect(() => {
    if (counting) return
    const showing = new AbortController()
    void begin(showing.signal).then((outcome) => showing.signal.aborted || end(outcome))
    return () => showing.abort()
  }, [counting])

  return { step, seconds }
}

type Outcome = MediaCaptureFile | 'cancelled' | 'denied' | 'failed'
type Show = (step: CaptureStep) => void

async function capture(options: Options, show: Show, signal: AbortSignal): Promise<Outcome> {
  for (let attempt = 1; attempt <= MOST_FAILURES && !signal.aborted; attempt++) {
    show({ name: 'opening' })
    let isOver = false
    const direct = (picture: LivePicture) =>
      leadThrough(
        options,
        (prompt) => show({ name: 'recording', picture, prompt }),
        () => isOver || signal.aborted,
      )
    try {
      const wish = { name: 'liveness', maxSeconds: MAX_SECONDS, direct, signal }
      return (await recordSelfie(wish)) ?? 'cancelled'
    } catch {
      if (signal.aborted) break
      const givesUp = attempt === MOST_FAILURES && options.canAskPerson
      void speakLiveness(givesUp ? '连续采集失败，可转人工核身' : '请重试', {
        onUnavailable: options.onVoiceless,
      })
    } finally {
      isOver = true
    }
  }
  return 'failed'
}

async function leadThrough(
  { actions, digitCode, onVoiceless }: Options,
  showPrompt: (prompt: string) => void,
  isOver: () => boolean,
) {
  const prompts = [
    ...actions.map((action) => ({ text: actionPrompt(action), gapMs: undefined })),
    ...(digitCode ? [{ text: codePrompt(digitCode), gapMs: CODE_GAP_MS }] : []),
  ]
  // A voice that is slow to come must not use up the time of the prompts after it.
  const share = (MAX_SECONDS * 1000) / prompts.length
  stopLivenessSpeech()
  for (const { text, gapMs } of prompts) {
    if (isOver()) return
    showPrompt(text)
    resetLivenessSpeechQueue()
    await within(share, speakLivenessSerial(text, { gapMs, onUnavailable: onVoiceless }))
  }
}
