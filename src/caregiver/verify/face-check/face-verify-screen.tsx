import { View } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { Button, IconButton } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Screen } from '@/core/ui/screen'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { LivenessActionCaptureModal } from '@/identity/liveness/liveness-action-capture-modal'
import { LivenessOutcome, LivenessPassed } from '@/identity/liveness/liveness-outcome'
import { useRequireAuth } from '@/session/use-require-auth'
import type { CaregiverMe } from '../../work/caregiver-me'
import { caregiverAtFaceCheck } from '../face-requests'
import { formatBytes, formatElapsed } from './face-check-rules'
import { type UploadFailure, useFaceCheck } from './use-face-check'

/** The face check behind a refused accept or start, which goes through once it is passed. */
export function CgFaceVerifyScreen() {
  const router = useSafeRouter()
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  const query = useScreenQuery({ ...caregiverAtFaceCheck(), enabled: ready })
  function abandon() {
    safeToast('info', '核身未完成')
    router.backOr('/hall')
  }

  return (
    <Screen>
      {query.data ? null : <CloseBar onClose={abandon} />}
      <QueryView query={query} loading={<Preparing />}>
        {(me) => <FaceCheck me={me} onAbandon={abandon} />}
      </QueryView>
    </Screen>
  )
}

function FaceCheck({ me, onAbandon }: { me: CaregiverMe; onAbandon: () => void }) {
  const check = useFaceCheck(me, onAbandon)
  const { step, isUploading, isVerifying } = check
  const isBusy = isUploading || isVerifying

  if (step.name === 'passed') return <LivenessPassed count={step.count} />
  return (
    <>
      <CloseBar disabled={isBusy} onClose={check.abandon} />
      {check.isStarting ? (
        <Preparing />
      ) : step.name === 'upload-failed' && !isBusy ? (
        <UploadFailed failure={step.failure} onRetry={() => check.send(step.recorded)} />
      ) : step.name === 'refused' && !isBusy ? (
        <LivenessOutcome {...FAILED} title="核身未通过" text="核身未通过，请点击「重新核身」重试">
          <Button label="重新核身" onPress={() => check.verify(step.uploaded)} />
        </LivenessOutcome>
      ) : (
        <LivenessOutcome {...PAGE} text="请在摄像头前完成动作，核身通过后将自动继续刚才的操作">
          {step.name === 'no-session' ? <Button label="重新开始" onPress={check.start} /> : null}
          {isBusy ? <Spinner size={28} /> : null}
        </LivenessOutcome>
      )}
      {step.name === 'capturing' ? (
        <LivenessActionCaptureModal
          visible
          actions={step.session.actions}
          digitCode={step.session.digitCode}
          submitting={isBusy}
          submitText={isUploading ? '正在上传动作视频…' : '正在提交核身…'}
          onResult={({ video }) => check.send({ session: step.session, video })}
          onClose={check.abandon}
        />
      ) : null}
    </>
  )
}

const PAGE = { icon: 'fingerprint', tone: 'brand', title: '人脸核身' } as const
const FAILED = { icon: 'circle-exclamation', tone: 'danger' } as const

const CloseBar = ({ disabled, onClose }: { disabled?: boolean; onClose: () => void }) => (
  <View className="items-end p-2">
    <IconButton icon="xmark" label="关闭" disabled={disabled} onPress={onClose} />
  </View>
)

const Preparing = () => (
  <LivenessOutcome {...PAGE} text="正在准备活体核身…">
    <Spinner size={28} />
  </LivenessOutcome>
)

function UploadFailed({ failure, onRetry }: { failure: UploadFailure; onRetry: () => void }) {
  return (
    <LivenessOutcome {...FAILED} title="材料上传失败" text={failure.message}>
      <Card className="gap-1">
        {failure.code ? <Text className="text-muted">错误码：{failure.code}</Text> : null}
        <Text className="text-muted">文件大小：{formatBytes(failure.fileSize)}</Text>
        <Text className="text-muted">本次耗时：{formatElapsed(failure.elapsedMs)}</Text>
      </Card>
      <Button label="重试上传" onPress={onRetry} />
    </LivenessOutcome>
  )
}
