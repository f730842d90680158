/** Sound recorded in one go. It lies on the device from its first second, also across a restart. */
export interface Take {
  /** Where the platform keeps the take. */
  id: string
  type: string
  /** The file's ending, without its dot. */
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
  /** Ends the recording. Never fails. Afterwards the take is whole. */
  stop: () => Promise<void>
}

/** How finely sound is recorded: enough for speech, and 14 MB an hour. */
export const SPEECH_BITS_PER_SECOND = 32_000
