import { collection, type Row } from './store'

export interface Sms extends Row {
  phone: string
  text: string
  at: number
}

/** Every text message. To send one, insert it: it leaves when the request's changes are saved. */
export const smsOutbox = collection<Sms>('sms_outbox')
