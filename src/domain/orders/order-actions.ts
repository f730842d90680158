export type CancelReason = 'casual' | 'elder_ill' | 'mismatch' | 'caregiver_mismatch' | 'other'

/** Asks for the cancellation of an order that is paid. */
export interface CancelRequestBody {
  reason: CancelReason
  /** The family's words, 10 to 200 characters. */
  remark: string
  contactPhone?: string
}

export interface RescheduleBody {
  /** The new day, "YYYY-MM-DD"; `scheduledTime` is "HH:mm". */
  scheduledDate: string
  scheduledTime: string
  elderCondition?: string
  tools?: { name: string; selfProvided: boolean }[]
}
