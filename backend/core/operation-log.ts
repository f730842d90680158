import { collection, type Row } from './store'

/** What somebody did in a console. It holds no request's body, and so no secret. */
export interface Operation extends Row {
  accountId: number
  admin_name: string
  action: string
  description: string
  /** The city for which it was done. */
  city_id?: number
  at: number
}

export const operationLog = collection<Operation>('operation_log', ['city_id'])
