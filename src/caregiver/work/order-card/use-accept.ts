import { failureText } from '@/core/api/api'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { reportCaregiverLocation } from '@/device/location/location-api'
import { primeSpeechOnce } from '@/device/speech/local-speech'
import { alertFailure } from '../failure-alert'
import { useVerifyRetry } from '../gates/use-verify-retry'
import { offerVerification } from '../gates/verify-gates'
import { acceptOrder, type Offer } from '../work-requests'
import { useCaregiverLogin } from './use-caregiver-login'

/** What differs from pool to pool in taking an order. */
type Flow = {
  /** What a guest is told. */
  login: { title: string; text: string }
  /** The platform is first told where the caregiver is. */
  reportsLocation?: boolean
  /** The verifications that a refusal may lead to; all of them without it. */
  gates?: Parameters<typeof offerVerification>[3]
  failureTitle?: string
  onAccepted: (orderId: number) => void
  log?: (step: string, orderId: number) => void
}

/** Takes orders, one at a time, and takes up again the one that waited for a face check. */
export function useAccept(flow: Flow) {
  const router = useSafeRouter()
  const { isLoaded, isCaregiver, offerLogin } = useCaregiverLogin()
  const { log = () => {}, failureTitle = '操作失败' } = flow

  const {
    run: accept,
    isBusy,
    input: accepted,
  } = useAction(
    async (offer: Offer) => {
      if (flow.reportsLocation) await reportCaregiverLocation()
      log('发起请求', offer.id)
      await acceptOrder(offer)
      log('接单成功', offer.id)
    },
    {
      done: (_, { id }) => flow.onAccepted(id),
      failed(error, { id: orderId, version }) {
        log(`接单失败：${failureText(error)}`, orderId)
        const refused = { action: 'accept', orderId, version } as const
        if (offerVerification(error, router, refused, flow.gates)) return
        alertFailure(failureTitle, error)
      },
    },
  )

  useVerifyRetry(({ action, orderId, version }) => {
    if (action === 'accept') void accept({ id: orderId, version })
  }, isLoaded)

  return {
    accept,
    /** Gives the properties of a card's button. `confirm` stands between the press and `accept`. */
    buttonOf: (offer: Offer, confirm?: () => void) => ({
      busy: accepted?.id === offer.id,
      disabled: isBusy,
      onPress() {
        primeSpeechOnce()
        log(isCaregiver ? '点击，已登录' : '点击，未登录', offer.id)
        if (!isCaregiver) offerLogin(flow.login.title, flow.login.text)
        else if (confirm) confirm()
        else void accept(offer)
      },
    }),
  }
}
