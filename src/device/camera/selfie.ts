/** What a camera sees while the app itself records with it. */
export type LivePicture = MediaStream

export interface SelfieWish {
  /** The file's name begins with it, where the system gives none. */
  name: string
  maxSeconds: number
  /**
   * Browsers record in the page: this leads the user through it, and the video ends when it does.
   * Phones open the system's camera, in which the user starts and stops.
   */
  direct(picture: LivePicture): Promise<void>
  /** Gives a recording in the page up. */
  signal: AbortSignal
}
