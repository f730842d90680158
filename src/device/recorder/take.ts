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
  /**
   * What comes of the recording at this moment. It may have ended without any event, and it is
   * silent while the system gives the sound to somebody else, such as a phone call.
   */
  state: () => 'recording' | 'silent' | 'ended'
  /** Ends the recording. Never fails. Afterwards the take is whole. */
  stop: () => Promise<void>
}

/** How long a microphone may take for each step, in ms: the end of a service waits for it. */
export const MICROPHONE_WAIT = 8000

/** How finely sound is recorded: enough for speech, and 14 MB an hour. */
export const SPEECH_BITS_PER_SECOND = 32_000

/** The size in bytes from which a take needs too long to be waited for: two hours of speech. */
export const LARGE_TAKE = 30 * 1024 * 1024
