import { useInspect } from '@/console/shell'
import { safeToast } from '@/core/toast/toast'

/** An inspection keeps finance's controls. Each write asks first: `if (blockIfReadonly()) return`. */
export function useBlockIfReadonly() {
  const { isReadonly } = useInspect()
  return function blockIfReadonly() {
    if (isReadonly) safeToast('info', '巡检模式为只读，如需修改请退出巡检后使用代管进入')
    return isReadonly
  }
}
