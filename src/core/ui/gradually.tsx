import { Children, type ReactNode, startTransition, useEffect, useState } from 'react'

type Props = {
  /** How many children fill the screen: they are drawn at once. */
  first: number
  /** How many more follow each time. */
  step?: number
  children: ReactNode
}

/**
 * For a page that is longer than the screen: its top shows without waiting for the rest, which
 * follows in portions that a tap may interrupt. Lists without an end are `PagedList`s.
 */
export function Gradually({ first, step = first, children }: Props) {
  const parts = Children.toArray(children)
  const [count, setCount] = useState(first)
  const isWhole = count >= parts.length
  useEffect(() => {
    if (!isWhole) startTransition(() => setCount(count + step))
  }, [isWhole, count, step])
  return parts.slice(0, count)
}
