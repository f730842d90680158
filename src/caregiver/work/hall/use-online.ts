import { useMutation } from '@tanstack/react-query'
import { refusalText } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'
import { queryClient } from '@/core/query/query-client'
import { useSafeRouter } from '@/core/router/safe-router'
import type { CaregiverHall } from '../caregiver-order'
import { saveOnline } from '../order-card/pool-requests'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'
import { caregiverHall } from '../work-requests'

/** The switch moves at once, and back if the platform has not taken it. */
export function useOnline(hall?: CaregiverHall) {
  const router = useSafeRouter()
  const { isCaregiver, offerLogin } = useCaregiverLogin()
  const change = useMutation({
    mutationFn: saveOnline,
    // Quick presses reach the platform in their order: the last one holds.
    scope: { id: 'caregiver-online' },
    onSuccess(_, isOnline) {
      queryClient.setQueryData(caregiverHall().queryKey, (old) => old && { ...old, isOnline })
    },
    onError: (error) => Alert.alert('操作失败', refusalText(error)),
  })

  function toggleOnline(wanted: boolean) {
    if (!isCaregiver) return offerLogin('提示', '请先登录护理员账号')
    if (hall?.canAccept) return change.mutate(wanted)
    Alert.alert('提示', '完成认证审核后即可在线接单', [
      { text: '取消', style: 'cancel' },
      { text: '去完善', onPress: () => router.push('/caregiver/onboarding') },
    ])
  }

  const isOnline = Boolean(hall?.canAccept && (change.isPending ? change.variables : hall.isOnline))
  return { isOnline, toggleOnline }
}
