import type { Scene } from '../core/levers'
import { collection, type Db, type Row } from '../core/store'
import type { OrderRecord } from '../orders/order-record'
import { acceptedCaregiverId, isVisitUnderWay } from './call-parties'
import { connectionFailure } from './connection-tests'

export interface VoiceService extends Row {
  enabled: boolean
  recordingEnabled: boolean
  sdkAppId: number
  roomExpireSec: number
  devMockRoomId: number
  recordingCos: { bucket: string; region: string; appId: number }
  /** Through `secrets`. */
  locked: { secretKey?: string; apiSecretId?: string; apiSecretKey?: string; token: string }
  /** The phones have voice rooms; otherwise calls are simulated. */
  real?: boolean
}

export const voiceSettings = collection<VoiceService>('voice_settings')

export const voiceServiceOf = (db: Db) => db(voiceSettings).get(1)!

/** Plays phones that have voice rooms, and spares their tests the way through the console. */
export function setVoiceService(
  { db }: Scene,
  changes: Partial<Pick<VoiceService, 'real' | 'enabled' | 'recordingEnabled'>>,
) {
  db(voiceSettings).update(1, changes)
}

/** Whether the parties of an order may call each other now. */
export function callBlock(db: Db, order: OrderRecord) {
  if (!isVisitUnderWay(order)) return { canCall: false, reason: 'closed' }
  if (!voiceServiceOf(db).enabled) return { canCall: false, reason: 'unconfigured' }
  return acceptedCaregiverId(order) ? { canCall: true } : { canCall: false, reason: 'no_caregiver' }
}

/** Why the cloud would record no call now; nothing when it would. */
export function recordingFault(db: Db) {
  const { sdkAppId, locked, recordingCos } = voiceServiceOf(db)
  const needed = [sdkAppId, locked.secretKey, locked.apiSecretId, locked.apiSecretKey]
  return [...needed, ...Object.values(recordingCos)].every(Boolean)
    ? connectionFailure(db, 'voice')
    : { status: 'not_configured', message: '录制通道不全，请补齐 API 密钥与 COS 桶' }
}
