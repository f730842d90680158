import { Alert } from '@/core/dialogs/dialog-bus'
import { useSafeRouter } from '@/core/router/safe-router'
import { openExternal } from '@/core/shell/open-external'
import type { Destination } from '@/domain/home/home-links'
import { useAuthGate } from '@/session/use-auth-gate'

const LOGIN_FOR = '登录后可预约服务、下单、领券、查看订单'

/** Leads on from the home. */
export function useHomeLinks() {
  const router = useSafeRouter()
  const { ensureLogin } = useAuthGate('family')

  /** Does what needs a login. A guest is asked to log in instead. */
  async function guardAction(action: () => void, reason = LOGIN_FOR) {
    if (await ensureLogin('继续', reason)) action()
  }

  function follow(to?: Destination) {
    if (!to) return
    if ('alert' in to) return Alert.alert(...to.alert)
    if ('webPage' in to) return void openExternal(to.webPage)
    const go = () => router.push(to.path, to.params)
    if (to.needsLogin) void guardAction(go)
    else go()
  }

  return { router, guardAction, follow }
}

export type HomeLinks = ReturnType<typeof useHomeLinks>
