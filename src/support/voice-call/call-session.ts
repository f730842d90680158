import type { CallSide } from '../calls/call-record'

/** What lets one party into the room of a call. */
export interface RoomPass {
  callSessionId?: number
  sdkAppId?: number | string
  roomId?: number | string
  userId?: number | string
  userSig?: string
  /** Whether the call is real. Otherwise it is simulated, and the caller joins no room. */
  real?: boolean
  recordingEnabled?: boolean
}

/** The answer to the start of a call. */
export interface CallSession extends RoomPass {
  canCall?: boolean
  /** Why there is no call: "rate_limited", "unconfigured", "closed" or another word. */
  reason?: string
}

/** A call that waits for the caregiver, with her own pass. */
export interface PendingCall extends RoomPass {
  callSessionId: number
  orderId: number
  callerName: string
  callerType: CallSide
  callerUserId: string
}
