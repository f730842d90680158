export type CallSide = 'family' | 'caregiver'

/** What the records of both kinds of calls have in common. */
export interface ListedCall {
  id: number
  status: string
  /** "family", or anything else for the caregiver's side. */
  callerType: string
  calleeType: string
  startTime?: string
  /** How long they talked, in whole seconds. */
  duration: number | null
  hasRecording: boolean
}

/** A voice call within the apps. */
export interface CallRecord extends ListedCall {
  callerName: string
  calleeName: string
  /** The virtual identities in the call room. */
  callerUserId: string
  calleeUserId: string
  recording: 'off' | 'recording' | 'pending_file' | 'done' | 'failed'
}

/** A phone call through a middle number. */
export interface PrivacyCallRecord extends ListedCall {
  xNumber?: string
  /** "mock" for a simulated call. */
  provider: string
}

export interface LineStatus {
  enabled: boolean
  /** Whether the line only simulates: no phone rings and nothing is recorded. */
  mock: boolean
}

/** The answer to a dial. */
export interface PrivacyDialSession {
  xNumber?: string
  callId?: string | number
  /** "connected", "waiting" or "dialing"; anything else for a call that was not set up. */
  status?: string
}
