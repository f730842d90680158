import { consolePath } from '@/console/shell'
import { ApiError } from '@/core/api/api'
import { confirmAsync } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { type AccountAction, actOnAccount } from './account-requests'

/** What a ban does besides: whoever sets one has to know it before. */
export const BAN_TAKES_BACK = '封禁期内已派给该护工的服务将收回，并重新派单。'

type Asked = {
  id: number
  request: AccountAction
  question?: { title: string; text: string; yes?: string; danger?: true }
}

/** The list and the detail tell the outcome of every account action in the same words. */
export function useAccountAction(onDone?: () => void) {
  const router = useSafeRouter()

  /** Only the study monitor ends what a missed task has brought about. */
  async function offerMonitor({ message }: ApiError) {
    if (await confirmAsync('无法直接恢复', message, '去解冻')) {
      router.push(consolePath('/admin/review'), { tab: 'monitor' })
    }
  }
  return useAction(({ id, request }: Asked) => actOnAccount(id, request), {
    confirm: ({ question }) => question,
    done: { title: '成功', text: '操作已生效' },
    failed(error) {
      if (!(error instanceof ApiError && error.data?.code === 'FROZEN_BY_TASK')) {
        return { title: '操作失败', otherwise: '请求失败' }
      }
      void offerMonitor(error)
    },
    onDone,
  })
}
