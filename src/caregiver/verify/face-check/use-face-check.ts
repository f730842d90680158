import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { failureText, NO_ANSWER } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { useTicker } from '@/core/use-ticker'
import {
  describeMediaError,
  type MediaCaptureFile,
  MediaUploadError,
  uploadMediaCapture,
} from '@/device/upload/media-upload'
import { buildLivenessSpeechTexts, passedCount } from '@/identity/liveness/liveness-actions'
import { PASSED_SHOWN_MS } from '@/identity/liveness/liveness-outcome'
import {
  isSessionOver,
  type LivenessSession,
  openLivenessSession,
  verifyLiveness,
} from '@/identity/liveness/liveness-requests'
import { prefetchLivenessSpeech } from '@/identity/liveness/liveness-speech'
import type { CaregiverMe } from '../../work/caregiver-me'
import { notifyVerifyPassed } from '../../work/gates/verify-retry'
import { blockText } from './face-check-rules'

const MOST_FAILURES = 3

type Recorded = { session: LivenessSession; video: MediaCaptureFile }
type Uploaded = { session: LivenessSession; videoKey: string }
export type UploadFailure = { message: string; code?: string; fileSize?: number; elapsedMs: number }

type Step =
  | { name: 'preparing' | 'no-session' | 'blocked' | 'over' }
  | { name: 'capturing'; session: LivenessSession }
  | { name: 'upload-failed'; recorded: Recorded; failure: UploadFailure }
  | { name: 'refused'; uploaded: Uploaded }
  | { name: 'passed'; count: number }

/**
 * One face check, from the caregiver's record to the release of what waited for it. It records one
 * video, which every further attempt of its session sends again. `onAbandon` leaves the screen.
 */
export function useFaceCheck(me: CaregiverMe, onAbandon: () => void) {
  const router = useSafeRouter()
  const [step, setStep] = useState<Step>({ name: blockText(me) ? 'blocked' : 'preparing' })
  const failures = useRef(0)

  // A screen that is being left lives on for a moment: no answer may speak up from there.
  const isFocused = useIsFocused()
  const isShown = useRef(false)
  useEffect(() => {
    isShown.current = isFocused
    return () => {
      isShown.current = false
    }
  }, [isFocused])

  const leadToQualifications = (title: string, text?: string) =>
    Alert.alert(title, text, [
      { text: '去认证与资质', onPress: () => router.replace('/caregiver/qualifications') },
    ])

  const start = useAction(() => openLivenessSession('caregiver'), {
    reload: false,
    failed() {
      setStep({ name: 'no-session' })
      return isShown.current ? { otherwise: '活体会话创建失败' } : undefined
    },
    onDone(session) {
      prefetchLivenessSpeech(buildLivenessSpeechTexts(session.actions, session.digitCode))
      setStep({ name: 'capturing', session })
    },
  })

  const verify = useAction(
    ({ session, videoKey }: Uploaded) =>
      verifyLiveness('caregiver', {
        sessionId: session.sessionId,
        videoKey,
        idCardFrontKey: me.id_card_front_key ?? '',
        idCardBackKey: me.id_card_back_key,
        name: me.name ?? '',
        idCardNo: me.id_card_no ?? '',
      }),
    {
      reload: false,
      onDone: (result, { session }) =>
        setStep({ name: 'passed', count: passedCount(result, session) }),
      failed(error, uploaded) {
        // No video passes under a session that has run out: that says nothing against her papers.
        if (isSessionOver(error)) {
          setStep({ name: 'no-session' })
          return isShown.current ? { otherwise: NO_ANSWER } : undefined
        }
        failures.current += 1
        const isOver = failures.current >= MOST_FAILURES
        setStep(isOver ? { name: 'over' } : { name: 'refused', uploaded })
        if (!isShown.current) return
        if (isOver) leadToQualifications('多次核身未通过', '请到认证与资质页检查证件资料后重试')
        else safeToast('error', failureText(error, '核身未通过'), '请重新核身')
      },
    },
  )

  const upload = useAction(({ video }: Recorded & { since: number }) => uploadMediaCapture(video), {
    reload: false,
    onDone: ({ key }, { session }) => verify.run({ session, videoKey: key }),
    failed(error, { since, ...recorded }) {
      const failure = {
        message: describeMediaError(error) || '上传失败，请重试',
        code: error instanceof MediaUploadError ? error.code : undefined,
        fileSize: recorded.video.fileSize,
        elapsedMs: Date.now() - since,
      }
      setStep({ name: 'upload-failed', recorded, failure })
    },
  })

  const enter = useEffectEvent(() => {
    const block = blockText(me)
    if (block) leadToQualifications('暂不能核身', block)
    else void start.run()
  })
  useEffect(() => enter(), [])

  useTicker(step.name === 'passed' && isFocused && PASSED_SHOWN_MS, () => {
    if (!isShown.current) return
    isShown.current = false
    notifyVerifyPassed()
    safeToast('success', '核身通过')
    router.backOr('/hall')
  })

  return {
    step,
    isStarting: step.name === 'preparing' || start.isBusy,
    isUploading: upload.isBusy,
    isVerifying: verify.isBusy,
    start: () => start.run(),
    send: (recorded: Recorded) => upload.run({ ...recorded, since: Date.now() }),
    verify: verify.run,
    abandon() {
      if (!isShown.current) return
      isShown.current = false
      setStep({ name: 'over' })
      onAbandon()
    },
  }
}
