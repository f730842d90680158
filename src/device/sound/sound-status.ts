/** Times are in ms. */
export interface SoundStatus {
  isLoaded: boolean
  isPlaying: boolean
  position: number
  /** Unknown at first, and for good with some sounds. */
  duration?: number
  hasFinished: boolean
}

/** One sound of the app. It keeps its memory until it is released. */
export interface Sound {
  getStatus: () => SoundStatus
  /** Hears of every change, from now on. */
  onStatus: (listener: (status: SoundStatus) => void) => void
  /** Settles when it is to be heard, or cannot be. */
  start: () => Promise<void>
  pause: () => void
  /** 1 is as it was recorded. Voices keep their pitch. */
  setSpeed: (speed: number) => void
  seekTo: (position: number) => void
  release: () => void
}
