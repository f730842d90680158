import { AppState } from 'react-native'

/** The other app did not open, or its user came back by the phone's own app switch. */
export class AppSilence extends Error {
  readonly hasOpened: boolean

  constructor(hasOpened: boolean) {
    super('对方应用未返回结果')
    this.name = 'AppSilence'
    this.hasOpened = hasOpened
  }
}

interface Patience {
  /** How long the other app may take to open, in ms; without it, as long as it likes. */
  opening?: number
  /** How long its answer may take once the user is back, in ms. */
  answering: number
}

/** Gives another app's answer. Fails with `AppSilence` when none comes. */
export function untilBack<T>(answer: Promise<T>, { opening, answering }: Patience): Promise<T> {
  return new Promise((resolve, reject) => {
    let hasOpened = false
    const wait = () => {
      const limit = hasOpened ? answering : opening
      return limit && setTimeout(() => reject(new AppSilence(hasOpened)), limit)
    }
    let timer = wait()
    const subscription = AppState.addEventListener('change', (state) => {
      clearTimeout(timer)
      // "inactive" is also who only pulls down the notifications.
      if (state === 'background') hasOpened = true
      if (state === 'active') timer = wait()
    })
    answer.then(resolve, reject).finally(() => {
      clearTimeout(timer)
      subscription.remove()
    })
  })
}
