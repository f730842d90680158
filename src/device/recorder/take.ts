/** Sound recorded in one go. It lies on the device from its first second, also across a restart. */
export interface Take {
  /** Where the platform keeps it. */
  id: string
  type: string
  /** Without its dot. */
  extension: string
}

/** A take as a local file. `close` frees what opening it has taken. */
export interface TakeFile {
  uri: string
  /** In bytes, never 0. */
  size: number
  close: () => void
}

export interface Microphone {
  take: Take
  /** Never fails. Afterwards the take is whole. */
  stop: () => Promise<void>
}

/** Enough for speech, and 14 MB an hour. */
export const SPEECH_BITS_PER_SECOND = 32_000
