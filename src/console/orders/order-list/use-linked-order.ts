import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent, useState } from 'react'
import { readOrder } from '../order-requests'

/** Follows a link that names an order. Gives its id when it cannot be found. */
export function useLinkedOrder(id: number | undefined, open: (id: number) => void) {
  const [missing, setMissing] = useState<number>()
  const isFocused = useIsFocused()
  // Who has gone on to another page meanwhile stays there.
  const onFound = useEffectEvent((found: number) => isFocused && open(found))
  useEffect(() => {
    if (!id) return
    let isWanted = true
    readOrder(id).then(
      () => isWanted && onFound(id),
      () => isWanted && setMissing(id),
    )
    return () => {
      isWanted = false
    }
  }, [id])
  return missing === id ? missing : undefined
}
