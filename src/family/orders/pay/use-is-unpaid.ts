import { focusManager } from '@tanstack/react-query'
import { useEffect, useState } from 'react'

/** How long the news of a payment may take once the user is back from where it is paid, in ms. */
const AFTER_RETURN = 6000
/**
 * How long it may take where nobody has left: the channel's page may stand in a window beside this
 * one.
 */
const BESIDE = 30_000

/** Whether the payment that began at `since` is most likely not made any more. */
export function useIsUnpaid(since: number | undefined) {
  const [unpaid, setUnpaid] = useState<number>()
  useEffect(() => {
    if (since === undefined) return
    const tellIn = (ms: number) => setTimeout(() => setUnpaid(since), ms)
    let timer = tellIn(BESIDE)
    const stop = focusManager.subscribe((isBack) => {
      clearTimeout(timer)
      if (isBack) timer = tellIn(AFTER_RETURN)
    })
    return () => {
      clearTimeout(timer)
      stop()
    }
  }, [since])
  return since !== undefined && unpaid === since
}
