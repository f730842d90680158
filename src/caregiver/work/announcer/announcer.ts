import { AppState } from 'react-native'
import { play } from '@/device/sound/voice-player'
import { speak, stopSpeaking } from '@/device/speech/local-speech'
import type { CaregiverOrder } from '../caregiver-order'
import { synthesizeSpeech } from '../work-requests'
import { forgetNew, markNew } from './new-orders'
import { loadVoiceSetting } from './voice-setting'

let userKey: string | null = null
/** The orders that this login has met; nothing until its first batch. */
let seenIds: Set<number> | undefined
/** The assignments that wait for an answer and have been told. */
let toldIds = new Set<number>()
/** The announcement that is being prepared. */
let preparing: symbol | undefined

const log = (...words: string[]) => console.log('[新单播报]', ...words)

const isInForeground = () => AppState.currentState === 'active'

export function resetAnnouncerForUser(key: string | null) {
  if (key === userKey) return
  userKey = key
  seenIds = undefined
  toldIds = new Set()
  forgetNew()
}

/** Announces those of the open orders that are new. What a login finds at first is not new. */
export function feedAvailableOrders(orders: readonly CaregiverOrder[] | null | undefined) {
  const isSeeded = seenIds !== undefined
  seenIds ??= new Set()
  const fresh: CaregiverOrder[] = []
  for (const order of Array.isArray(orders) ? orders : []) {
    if (typeof order?.id !== 'number' || seenIds.has(order.id)) continue
    seenIds.add(order.id)
    fresh.push(order)
  }
  if (!isSeeded || fresh.length === 0) return
  markNew(fresh)
  void announce(fresh)
}

/**
 * Announces what waits for this caregiver's answer. Nobody else is asked meanwhile: she hears of it
 * also when it was there before her login, or came while the app was in the background.
 */
export function feedAssignedOrders(orders: readonly CaregiverOrder[]) {
  if (!isInForeground()) return
  const fresh = orders.filter(({ id }) => !toldIds.has(id))
  toldIds = new Set(orders.map(({ id }) => id))
  const [first] = fresh
  if (!first) return
  const what = fresh.length === 1 ? `一笔订单，${briefOf(first)}` : ` ${fresh.length} 笔订单`
  void tell(fresh, `平台为您指派了${what}，请尽快确认接单`, { force: true })
}

const announce = (orders: CaregiverOrder[]) =>
  tell(
    orders,
    orders.length === 1
      ? `您有一笔新订单，${briefOf(orders[0]!)}，请及时查看`
      : `您有 ${orders.length} 笔新订单，请及时查看`,
  )

async function tell(orders: CaregiverOrder[], text: string, how?: { force: boolean }) {
  const found = `发现 ${orders.length} 笔新订单`
  if (!(await loadVoiceSetting())) return log(`${found}，「新订单语音播报」开关已关闭，跳过播报`)
  if (!isInForeground()) return log(`${found}，App 非前台，跳过播报`)
  log(`${found}:`, orders.map(({ id }) => id).join(','))
  await speakNewOrderText(text, how)
}

function briefOf({ items_snapshot, address_snapshot }: CaregiverOrder) {
  const service = items_snapshot?.[0]?.name || '养老服务'
  const place = address_snapshot?.district || address_snapshot?.city
  return place ? `${service}，${place}` : service
}

/**
 * Reads a text aloud, in the backend's voice or else in the device's own. It is done as soon as
 * there is something to hear. Nothing queues: a text that comes while another is being prepared is
 * dropped, unless forced.
 */
export async function speakNewOrderText(text: string, { force = false } = {}) {
  if (preparing && !force) return
  if (force) stopSpeaking()
  const mine = Symbol()
  preparing = mine
  try {
    const { audioUri } = await synthesizeSpeech({ text })
    if (!audioUri) throw new Error('empty audioUri')
    await play(audioUri)
    log('TTS 播报完成:', text)
  } catch {
    // One that a forced text has cut short must not talk over it.
    if (preparing !== mine) return
    speak(text)
    log('TTS 不可用，已降级本地语音播报:', text)
  } finally {
    if (preparing === mine) preparing = undefined
  }
}
