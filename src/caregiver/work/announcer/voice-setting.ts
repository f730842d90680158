import { useEffect, useSyncExternalStore } from 'react'
import { createSignal } from '@/core/signal'
import { localStore } from '@/core/storage/local-store'
import { readNotificationSettings, saveNotificationSettings } from '../work-requests'

/** One setting for the device, whoever is logged in. */
const KEY = 'cg_new_order_voice'

let isOn: boolean | undefined
const changes = createSignal()

function keep(value: boolean) {
  isOn = value
  changes.emit()
  return value
}

/** The switch as it stands, also when the account's choice arrives after the screen. */
export function useVoiceSetting() {
  useEffect(() => void loadVoiceSetting(), [])
  return useSyncExternalStore(changes.listen, () => isOn ?? true)
}

const readStored = () => localStore.get(KEY).catch(() => null)

export async function loadVoiceSetting(): Promise<boolean> {
  if (isOn !== undefined) return isOn
  const stored = await readStored()
  // What was switched during the read is newer.
  return isOn ?? keep(stored === null || stored === '1')
}

export async function setVoiceSetting(value: boolean) {
  keep(value)
  await localStore.set(KEY, value ? '1' : '0').catch(() => {})
}

/** The caregiver's own choice: it holds on this device even when the backend never hears of it. */
export async function chooseVoiceSetting(newOrderVoice: boolean) {
  await setVoiceSetting(newOrderVoice)
  await saveNotificationSettings({ newOrderVoice }).catch(() => {})
}

/** A device on which nothing was chosen yet takes over what the account has chosen elsewhere. */
export async function adoptVoiceSetting() {
  if ((await readStored()) !== null) return
  const settings = await readNotificationSettings().catch(() => null)
  if (typeof settings?.newOrderVoice !== 'boolean' || (await readStored()) !== null) return
  await setVoiceSetting(settings.newOrderVoice)
}
