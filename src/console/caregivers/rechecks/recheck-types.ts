/** One submitted re-check. */
export interface LivenessReviewRecord {
  id: number
  caregiver_name?: string
  caregiver_phone?: string
  /** The re-check fell due after so many completed orders. */
  completed_orders?: number
  /** A video that has been cleared has none. */
  videoUrl?: string
  video_key?: string
  actions?: string[]
  /** The state to show, where the backend has decided it. */
  review_state?: string
  review_status?: 'pending' | 'approved' | 'rejected'
  /** The person who has decided. A rejection without one came from the automatic check. */
  reviewed_by?: string
  review_reason?: string
  machine_reason?: string
  /** The outcome of the automatic check. */
  status?: string
  updated_at?: string
}

export interface LivenessReviews {
  records?: LivenessReviewRecord[]
  pendingTotal?: number
}

export interface LivenessRules {
  enabled?: boolean
  ordersInterval?: number
  maxHours?: number
  actionSequence?: string[]
  actionOptions?: string[]
  version?: string
}

export interface LivenessDispatchCandidate {
  id: number
  name?: string
  phone?: string
  city_name?: string
  liveness_pass_orders?: number
  liveness_verified_at?: string
  /** Why she was given the task that she holds. */
  dispatch_reason?: string
  pending_review?: boolean
}

export interface LivenessDispatchTask {
  id: number
  caregiver_name?: string
  caregiver_phone?: string
  reason: string
  status: 'pending' | 'completed' | 'cancelled'
  overdue?: boolean
  deadline_hours: number
  created_at: string
}
