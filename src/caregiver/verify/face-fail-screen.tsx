import { useState } from 'react'
import { View } from 'react-native'
import { Alert } from '@/core/dialogs/dialog-bus'
import { FACEID_MAX_FAIL_ATTEMPTS as MOST } from '@/core/limits'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId, asNumber, asText } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { LivenessOutcome } from '@/identity/liveness/liveness-outcome'
import { type FaceTrigger, faceStatus } from './face-requests'
import { runFaceVerification } from './face-verification'

const PARAMS = { reason: asText, trigger: asText, targetId: asId, attempts: asNumber }

const TRIGGER_NAMES = new Map<string, string>([
  ['register', '护理员实名认证'],
  ['service_start', '开始服务核验'],
  ['service_end', '结束服务核验'],
])

/** A face check that has failed: how often today, and the ways on. */
export function FaceFailScreen() {
  const router = useSafeRouter()
  const params = useSafeSearchParams(PARAMS)
  const { reason = '未通过活体检测', trigger = 'service_start', targetId, attempts = 0 } = params
  // The link has brought a count: the backend's only corrects it.
  const { data: status } = useScreenQuery(faceStatus(trigger))
  const [lockedTrigger, setLockedTrigger] = useState<string>()
  const isLocked = lockedTrigger === trigger || (status?.locked ?? attempts >= MOST)
  const goBack = () => router.backOr('/hall')

  // The backend refuses a trigger that it does not know.
  const retry = useAction(() => runFaceVerification(trigger as FaceTrigger, targetId), {
    reload: false,
    failed: () => {},
    onDone({ result, locked }) {
      if (result === 'passed') {
        Alert.alert('核验通过', '人脸核身已通过，请继续操作', [{ text: '好的', onPress: goBack }])
      } else if (locked) setLockedTrigger(trigger)
    },
  })

  return (
    <Screen>
      <LivenessOutcome
        icon="face-frown"
        tone="danger"
        title={`${TRIGGER_NAMES.get(trigger) ?? '人脸核身'}未通过`}
        text={`失败原因：${reason}`}
      >
        <Text className="text-center font-semibold text-danger">
          {isLocked
            ? `失败次数已达上限（${MOST} 次），入口已锁定`
            : `今日已失败 ${status?.failedAttempts ?? attempts} / ${MOST} 次`}
        </Text>
        <View className="gap-3">
          <Button
            label={retry.isBusy ? '核验中...' : isLocked ? `已锁定（${MOST} 次失败）` : '重新核验'}
            busy={retry.isBusy}
            disabled={isLocked}
            onPress={() => retry.run()}
          />
          <Button
            kind="soft"
            label="联系客服"
            onPress={() => router.push('/caregiver/chat', { convScene: 'support' })}
          />
          <Button kind="plain" label="返回" onPress={goBack} />
        </View>
      </LivenessOutcome>
    </Screen>
  )
}
