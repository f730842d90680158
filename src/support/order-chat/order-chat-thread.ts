import type { CallSide } from '../calls/call-record'

interface OrderChatMessage {
  id: number | string
  sender_role: CallSide
  /** Which caregiver wrote it: an order may change hands. */
  sender_name?: string
  /** The caregiver to whom the family wrote it: the next one does not get it. */
  reader_name?: string
  content: string
  created_at: string
}

/** What the family and the caregiver of an order have written to each other. */
export interface OrderChatThread {
  messages?: OrderChatMessage[]
  /** The other party; the phone comes masked. */
  peer?: { name?: string; phone?: string }
  closed?: boolean
  /**
   * Whether a voice call may be started now. `reason` says why not: "unconfigured", "closed" or
   * another word.
   */
  trtc?: { canCall?: boolean; reason?: string }
}
