import { write } from '@/core/api/request'
import type { AppRole, Role } from '@/core/logins/saved-logins'
import { getDeviceId } from './device-id'

/**
 * Push registration. The app has no native part of the push vendor yet: every device registers
 * with a pending token and nothing arrives. `startPushListening` and `dispatchNotificationPress`
 * are where that part will connect.
 */

type PushResult = { ok: true } | { ok: false; message: string }
type TpnsConfig = { productId: string; accessIdAndroid: string; accessKeyAndroid: string }
type NotificationPayload = { role?: string; type?: string; target_id?: string | number }
type NotificationRoute = { pathname: string; params: { id?: string } }

// Build settings for phones only: what a browser build gets is public.
const FAMILY_TPNS: TpnsConfig = {
  productId: process.env.EXPO_PUBLIC_FAMILY_TPNS_PRODUCT_ID ?? '',
  accessIdAndroid: process.env.EXPO_PUBLIC_FAMILY_TPNS_ACCESS_ID ?? '',
  accessKeyAndroid: process.env.EXPO_PUBLIC_FAMILY_TPNS_ACCESS_KEY ?? '',
}
const CAREGIVER_TPNS: TpnsConfig = {
  productId: process.env.EXPO_PUBLIC_CAREGIVER_TPNS_PRODUCT_ID ?? '',
  accessIdAndroid: process.env.EXPO_PUBLIC_CAREGIVER_TPNS_ACCESS_ID ?? '',
  accessKeyAndroid: process.env.EXPO_PUBLIC_CAREGIVER_TPNS_ACCESS_KEY ?? '',
}

let currentRole: AppRole | null = null
let onPress: ((payload: NotificationPayload) => void) | null = null

export const getCurrentPushRole = () => currentRole

const getTpnsConfig = (role: Role) => (role === 'family' ? FAMILY_TPNS : CAREGIVER_TPNS)

function isTpnsConfigured(role: Role): boolean {
  const { accessIdAndroid, accessKeyAndroid } = getTpnsConfig(role)
  return accessIdAndroid !== '' && accessKeyAndroid !== ''
}

/** The vendor's id of this device. There is none without the vendor's native part. */
const getPushClientId = async (): Promise<string | null> => null

export async function initPush(role: AppRole) {
  currentRole = role
  return isTpnsConfigured(role)
    ? ({
        ok: false,
        reason: 'native_unavailable',
        message: '原生 TPNS 插件未接入（待官方插件）',
      } as const)
    : ({
        ok: false,
        reason: 'key_missing',
        message: 'TPNS AccessKey 未配置，推送就绪层待密钥',
      } as const)
}

export async function registerPush(role: AppRole, token?: string): Promise<PushResult> {
  currentRole = role
  return settled('token 上传失败', async () => {
    const deviceId = await getDeviceId()
    await write('/api/v1/push/register', {
      body: {
        device_id: deviceId,
        token: token || (await getPushClientId()) || `pending:${deviceId}`,
        platform: 'android',
      },
    })
  })
}

/**
 * Ends the pushes of a login. Takes the token of the one that is being closed: the session may hold
 * another one by now.
 */
export async function unregisterPush(token: string): Promise<PushResult> {
  return settled('注销失败', async () => {
    await write('/api/v1/push/unregister', {
      body: { device_id: await getDeviceId() },
      authToken: token,
    })
    currentRole = null
  })
}

async function settled(fallback: string, work: () => Promise<void>): Promise<PushResult> {
  try {
    await work()
    return { ok: true }
  } catch (error) {
    return { ok: false, message: (error instanceof Error && error.message) || fallback }
  }
}

/** The screen that a tapped notification opens. */
export function parseNotificationRoute(payload: NotificationPayload): NotificationRoute | null {
  const { role, type } = payload
  if (!role || !type) return null
  const id = String(payload.target_id ?? '')
  const hasId = id.trim() !== '' && !Number.isNaN(Number(id))
  const to = (pathname: string, params = {}) => ({ pathname, params })

  if (role === 'family') {
    if (type !== 'order' && type !== 'service') return to('/notifications')
    return hasId ? to('/family/order-detail', { id }) : to('/orders')
  }
  if (role === 'caregiver') {
    if (type === 'service' && hasId) return to('/caregiver/order-execute', { id })
    return to(
      type === 'order' || type === 'service' ? '/caregiver/orders' : '/caregiver/notifications',
    )
  }
  return null
}

/**
 * Lets one listener hear of notifications, in place of the last one. The answer removes it, unless
 * another has taken its place.
 */
export function startPushListening(listener: (payload: NotificationPayload) => void) {
  onPress = listener
  return () => {
    if (onPress === listener) onPress = null
  }
}

export function dispatchNotificationPress(payload: NotificationPayload) {
  try {
    onPress?.(payload)
  } catch {
    // A screen's fault must not reach the native side.
  }
}
