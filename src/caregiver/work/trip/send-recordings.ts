import { useEffect } from 'react'
import { AppState } from 'react-native'
import { safeToast } from '@/core/toast/toast'
import { within } from '@/core/within'
import { useAuth } from '@/session/auth-context'
import { closeEndedServices, sendLeftTakes } from './left-takes'

/** How long recordings may travel before she hears of it, in ms: most have arrived by then. */
const QUIET_MS = 5000

let calls = 0
/** The caregiver who was told to stay, until she is told how it has ended. */
let askedToStay: string | undefined

/**
 * Sends what is left of a caregiver's recordings. Android lets nothing travel while the app is out of
 * sight, and an upload that was cut begins anew: when it takes long she is told to stay.
 */
export async function sendRecordings(caregiverId: string) {
  const call = ++calls
  const sending = sendLeftTakes(caregiverId)
  const isSlow = (await within(QUIET_MS, sending)) === 'timeout'
  if (isSlow && call === calls) {
    askedToStay = caregiverId
    safeToast('info', '服务录音正在上传', '请保持 App 打开，直到提示已上传')
  }
  const waiting = await sending
  // The latest call tells how it ends, however short it was itself.
  if (call !== calls || askedToStay !== caregiverId) return
  askedToStay = undefined
  if (waiting.length === 0) safeToast('success', '服务录音已上传')
  else safeToast('info', '服务录音还没有传完', '下次打开 App 时自动重传')
}

/** Tells how it ends to a caregiver whom another message has asked to stay. */
export function tellWhenSent(caregiverId: string) {
  askedToStay = caregiverId
  return sendRecordings(caregiverId)
}

/** How often the app asks whether a service has ended on another phone, in ms. */
const ASK_MS = 60_000

/**
 * Sends them whenever she logs in, opens the app or comes back to it, whatever it shows, and when a
 * service has ended without this phone.
 */
export function useSendRecordings() {
  const { profile } = useAuth()
  const caregiverId = profile && String(profile.id)
  useEffect(() => {
    if (!caregiverId) return
    const sendEnded = async () => {
      if (await closeEndedServices(caregiverId)) await sendRecordings(caregiverId)
    }
    const send = () => {
      void sendRecordings(caregiverId)
      void sendEnded()
    }
    send()
    const ask = setInterval(() => void sendEnded(), ASK_MS)
    const app = AppState.addEventListener('change', (state) => {
      if (state === 'active') send()
    })
    return () => {
      clearInterval(ask)
      app.remove()
    }
  }, [caregiverId])
}
