/** What a camera sees while the app itself records with it. */
export type LivePicture = MediaStream

export interface SelfieWish {
  /** What the file's name begins with, where the system gives none. */
  name: string
  maxSeconds: number
  /**
   * Leads the user through a recording in the page, as browsers make it; the video ends when this
   * does. Phones open the system's camera, in which the user starts and stops.
   */
  direct(picture: LivePicture): Promise<void>
  /** Gives a recording in the page up. */
  signal: AbortSignal
}
