export type CancelReason = 'casual' | 'elder_ill' | 'mismatch' | 'caregiver_mismatch' | 'other'

/** Asks for the cancellation of an order that is paid. */
export interface CancelRequestBody {
  reason: CancelReason
  /** 10 to 200 characters. */
  remark: string
  contactPhone?: string
}

export interface RescheduleBody {
  /** "YYYY-MM-DD" and "HH:mm". */
  scheduledDate: string
  scheduledTime: string
  elderCondition?: string
  tools?: { name: string; selfProvided: boolean }[]
}
