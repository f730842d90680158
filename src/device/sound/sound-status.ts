/** How far a sound has come. Times are in ms. */
export interface SoundStatus {
  isLoaded: boolean
  isPlaying: boolean
  position: number
  /** The length, which is unknown at first, and for good with some sounds. */
  duration?: number
  hasFinished: boolean
}

/** One sound of the app. It keeps its memory until it is released. */
export interface Sound {
  getStatus: () => SoundStatus
  /** Calls the listener at every change, from now on. */
  onStatus: (listener: (status: SoundStatus) => void) => void
  /** Plays. Settles when the sound is to be heard, or cannot be. */
  start: () => Promise<void>
  pause: () => void
  /** Sets the speed: 1 is as it was recorded. Voices keep their pitch. */
  setSpeed: (speed: number) => void
  seekTo: (position: number) => void
  release: () => void
}
