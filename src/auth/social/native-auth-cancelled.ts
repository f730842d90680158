/** The user has cancelled or refused in the other app: nothing to report. */
export class NativeAuthCancelled extends Error {
  /** False when the authorisation page went away without a word: perhaps it did not work. */
  readonly isSaid: boolean

  constructor(isSaid = true) {
    super('用户取消授权')
    this.name = 'NativeAuthCancelled'
    this.isSaid = isSaid
  }
}
