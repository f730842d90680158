/** One submitted re-check. */
export interface LivenessReviewRecord {
  id: number
  caregiver_name?: string
  caregiver_phone?: string
  /** After so many completed orders it fell due. */
  completed_orders?: number
  /** Absent once the video has been cleared. */
  videoUrl?: string
  video_key?: string
  actions?: string[]
  /** Where the backend has decided how it shows. */
  review_state?: string
  review_status?: 'pending' | 'approved' | 'rejected'
  /** A rejection without it came from the automatic check. */
  reviewed_by?: string
  review_reason?: string
  machine_reason?: string
  /** Of the automatic check. */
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
}

export interface LivenessDispatchCandidate {
  id: number
  name?: string
  phone?: string
  city_name?: string
  liveness_pass_orders?: number
  liveness_verified_at?: string
  /** Of the task that she holds. */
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
