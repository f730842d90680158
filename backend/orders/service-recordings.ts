import { collection, type Db, type Row } from '../core/store'
import type { OrderRecord } from './order-record'

/** An order's `recording`, or one of its `extra_recordings`, as it came in. */
export interface ServiceRecording extends Row {
  order_id: number
  city_id?: number
  file: string
  caregiverName: string
  at: number
}

export const serviceRecordings = collection<ServiceRecording>('service_recordings', [
  'order_id',
  'city_id',
])

export function archiveRecording(db: Db, order: OrderRecord, file: string, at: number) {
  const { id: order_id, city_id, caregiver } = order
  if (db(serviceRecordings).find({ order_id, file })) return
  db(serviceRecordings).insert({
    order_id,
    city_id,
    file,
    at,
    caregiverName: caregiver?.name ?? '',
  })
}

/** All that was recorded of a service, in the order in which it came in. */
export const recordingsOf = ({ recording, extra_recordings = [] }: OrderRecord) => [
  ...(recording ? [recording] : []),
  ...extra_recordings,
]

/** What a further recording of a service changes of its order, which keeps each that has come. */
export const withTake = ({ recording, extra_recordings = [] }: OrderRecord, file: string) =>
  recording ? { extra_recordings: [...extra_recordings, file] } : { recording: file }
