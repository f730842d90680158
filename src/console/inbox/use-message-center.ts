import { consolePath } from '@/console/shell'
import { useSafeRouter } from '@/core/router/safe-router'

/** Opens the message centre on a board. */
export function useMessageCenter(board: string) {
  const router = useSafeRouter()
  return () => router.push(consolePath('/admin/message-center'), { board })
}
