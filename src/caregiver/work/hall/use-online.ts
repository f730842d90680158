import { Alert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { primeSpeechOnce } from '@/device/speech/local-speech'
import type { CaregiverHall } from '../caregiver-order'
import { alertFailure } from '../failure-alert'
import { saveOnline } from '../order-card/pool-requests'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'

/**
 * The switch between "在线" and offline. It moves at once, and back if the platform has not taken it.
 */
export function useOnline(hall?: CaregiverHall) {
  const router = useSafeRouter()
  const { isCaregiver, offerLogin } = useCaregiverLogin()
  const change = useAction(saveOnline, { failed: (error) => alertFailure('操作失败', error) })

  function toggleOnline(wanted: boolean) {
    // Speech starts with this tap: new orders are announced from now on.
    primeSpeechOnce()
    if (!isCaregiver) return offerLogin('提示', '请先登录护理员账号')
    if (hall?.canAccept) return void change.run(wanted)
    Alert.alert('提示', '完成认证审核后即可在线接单', [
      { text: '取消', style: 'cancel' },
      { text: '去完善', onPress: () => router.push('/caregiver/onboarding') },
    ])
  }

  const isOnline = Boolean(hall?.canAccept && (change.input ?? hall.isOnline))
  return { isOnline, toggleOnline }
}
