// The one place for a real-time voice room SDK. The apps include none: a caller is told so before
// anything is sent, and joining fails.

export type TrtcEvent =
  | { type: 'remote-joined' | 'remote-audio' | 'remote-left' }
  | { type: 'error'; code: number | string; message: string }

interface JoinParams {
  canCall: true
  real: boolean
  sdkAppId: number
  roomId: number
  userId: string
  userSig: string
}

/** The connection of one call. */
export interface TrtcSession {
  /** Sets the one handler, before `join`. */
  onEvent(handler: (event: TrtcEvent) => void): void
  /** Enters the room. Resolves when the user is there. */
  join(params: JoinParams): Promise<void>
  setMuted(isMuted: boolean): void
  setSpeaker(isOn: boolean): void
  leave(): Promise<void>
  destroy(): Promise<void>
}

export const isTrtcSdkAvailable = (): boolean => false

export const createTrtcSession = (): TrtcSession => ({
  onEvent() {},
  join: () => Promise.reject(new Error('当前平台暂不支持应用内语音通话')),
  setMuted() {},
  setSpeaker() {},
  async leave() {},
  async destroy() {},
})
