import { useAction } from '@/core/query/use-action'
import { type AccountAction, actOnAccount } from './account-requests'

/** What a ban does besides: whoever sets one has to know it before. */
export const BAN_TAKES_BACK = '封禁期内已派给该护工的服务将收回，并重新派单。'

type Asked = {
  id: number
  request: AccountAction
  question?: { title: string; text: string; yes?: string; danger?: true }
}

/** The list and the detail tell the outcome of every account action in the same words. */
export const useAccountAction = (onDone?: () => void) =>
  useAction(({ id, request }: Asked) => actOnAccount(id, request), {
    confirm: ({ question }) => question,
    done: { title: '成功', text: '操作已生效' },
    failed: { title: '操作失败', otherwise: '请求失败' },
    onDone,
  })
