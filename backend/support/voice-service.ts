import type { Scene } from '../core/levers'
import { collection, type Db, type Row } from '../core/store'
import type { OrderRecord } from '../orders/order-record'
import { caregiverOf, isUnderWay } from './call-parties'

interface VoiceService {
  configured: boolean
  /** Otherwise calls are simulated. */
  real: boolean
  recordingEnabled: boolean
}

const settings = collection<VoiceService & Row>('voice_service')

export const voiceServiceOf = (db: Db): VoiceService =>
  db(settings).get(1) ?? { configured: true, real: false, recordingEnabled: false }

/** Plays the console's settings of voice calls. */
export function setVoiceService({ db }: Scene, changes: Partial<VoiceService>) {
  db(settings).put({ ...voiceServiceOf(db), ...changes, id: 1 })
}

/** Whether the parties of an order may call each other now. */
export function callBlock(db: Db, order: OrderRecord) {
  if (!isUnderWay(order)) return { canCall: false, reason: 'closed' }
  if (!voiceServiceOf(db).configured) return { canCall: false, reason: 'unconfigured' }
  return caregiverOf(order) ? { canCall: true } : { canCall: false, reason: 'no_caregiver' }
}
