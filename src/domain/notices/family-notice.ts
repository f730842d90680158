/** What a family is told about its orders and all else. */
export interface FamilyNotice {
  id: number
  type: 'order' | 'ticket' | 'activity' | 'system'
  title: string
  content: string
  read: boolean
  created_at: string
  /** The service order that it is about, if this account may open it. */
  order_id?: number
  mall_order_id?: number
  complaint_id?: number
  /** What the family has asked of customer service. */
  ticket_id?: number
  /** The order whose chat it tells of. */
  chat_id?: number
  plan_id?: number
  /** The elder whose assessment it is about. */
  elder_id?: number
}
