import { useState } from 'react'
import { View } from 'react-native'
import { apiErrorText } from '@/core/api/api'
import { useAction } from '@/core/query/use-action'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { primeSpeechOnce } from '@/device/speech/local-speech'
import {
  describeMediaError,
  type MediaCaptureFile,
  uploadMediaCapture,
} from '@/device/upload/media-upload'
import { LivenessActionCaptureModal } from '@/identity/liveness/liveness-action-capture-modal'
import { buildLivenessSpeechTexts } from '@/identity/liveness/liveness-actions'
import {
  isSessionOver,
  type LivenessProof,
  type LivenessSession,
  openLivenessSession,
  verifyLiveness,
} from '@/identity/liveness/liveness-requests'
import { prefetchLivenessSpeech } from '@/identity/liveness/liveness-speech'
import { MaterialLabel, SessionTasks } from '@/identity/liveness/session-tasks'

/** Holds the session and its video. Both outlive a refusal, and a step back. */
export function useFaceStep(
  person: Omit<LivenessProof, 'sessionId' | 'videoKey'>,
  onPassed: () => void,
) {
  const [session, setSession] = useState<LivenessSession>()
  const [videoKey, setVideoKey] = useState<string>()
  /** The last video, while the backend does not have it. */
  const [unsent, setUnsent] = useState<MediaCaptureFile>()
  const [isCapturing, setCapturing] = useState(false)

  const start = useAction(() => openLivenessSession('caregiver'), {
    reload: false,
    failed: { otherwise: '会话创建失败' },
    onDone(opened) {
      setSession(opened)
      setVideoKey(undefined)
      setUnsent(undefined)
      prefetchLivenessSpeech(buildLivenessSpeechTexts(opened.actions, opened.digitCode))
    },
  })

  const verify = useAction((proof: LivenessProof) => verifyLiveness('caregiver', proof), {
    done: { title: '人脸核验通过', text: '实名认证与人脸核验均已完成', toast: true },
    failed(error) {
      // Nothing passes under a session that has run out: the button for a new one comes back.
      if (isSessionOver(error)) setSession(undefined)
      return apiErrorText(error)
    },
    onDone: onPassed,
  })

  async function submit(key = videoKey) {
    if (!session) safeToast('error', '请先开始核身')
    else if (!key) safeToast('error', '请录制活体视频')
    else if (!person.idCardFrontKey) safeToast('error', '缺少身份证人像面，请返回上一步上传')
    else await verify.run({ ...person, sessionId: session.sessionId, videoKey: key })
  }

  const upload = useAction(
    async (video: MediaCaptureFile) => {
      setUnsent(video)
      const { key } = await uploadMediaCapture(video)
      setVideoKey(key)
      setUnsent(undefined)
      if (person.idCardFrontKey) await submit(key)
      else safeToast('info', '活体视频已采集', '请先返回上一步上传身份证')
    },
    {
      reload: false,
      failed(error) {
        setCapturing(false)
        return { title: '上传失败', text: describeMediaError(error), toast: true }
      },
      onDone: () => setCapturing(false),
    },
  )

  return {
    session,
    hasVideo: Boolean(unsent || videoKey),
    start,
    submit: () => (unsent ? upload.run(unsent) : submit()),
    isBusy: upload.isBusy || verify.isBusy,
    record() {
      primeSpeechOnce()
      setCapturing(true)
    },
    capture: {
      visible: isCapturing,
      actions: session?.actions,
      digitCode: session?.digitCode,
      submitting: upload.isBusy,
      onResult: ({ video }: { video: MediaCaptureFile }) => void upload.run(video),
      onClose: () => setCapturing(false),
    },
  }
}

type Props = { face: ReturnType<typeof useFaceStep>; onBack: () => void }

export function FaceStep({ face, onBack }: Props) {
  const { session, hasVideo, start, isBusy } = face
  return (
    <Card className="gap-3">
      <Text role="heading" className="text-title font-bold">
        人脸核验
      </Text>
      <Text className="text-muted">
        请完成动作活体视频录制，系统将自动从视频中抽取正脸帧，并与已上传的身份证人像照片进行人证比对
      </Text>
      {session ? (
        <>
          <SessionTasks session={session} />
          <MaterialLabel label="活体动作视频" isThere={hasVideo} />
          <View className="h-24 items-center justify-center gap-1 rounded-xl bg-page">
            <Icon name="video" tone={hasVideo ? 'brand' : 'muted'} size={26} />
            <Text className={hasVideo ? 'text-brand' : 'text-muted'}>
              {hasVideo ? '已录制' : '未录制'}
            </Text>
          </View>
          <Button
            icon="video"
            label={hasVideo ? '重新录制' : '录制活体视频'}
            disabled={isBusy}
            onPress={face.record}
          />
          <View className="flex-row gap-3">
            <Button kind="quiet" label="上一步" disabled={isBusy} onPress={onBack} />
            <View className="flex-1">
              <Button
                kind={hasVideo ? 'soft' : 'waiting'}
                label="提交核验"
                busy={isBusy}
                onPress={() => void face.submit()}
              />
            </View>
          </View>
        </>
      ) : (
        <Button
          label={start.isBusy ? '正在创建会话…' : '开始人脸核验'}
          busy={start.isBusy}
          onPress={() => void start.run()}
        />
      )}
      <LivenessActionCaptureModal {...face.capture} />
    </Card>
  )
}
