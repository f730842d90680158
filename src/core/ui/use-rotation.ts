import { useEffect, useState } from 'react'

const PERIOD = 3000

/** One entry of a list after the other; nothing of an empty one. */
export function useRotation<Entry>(list: Entry[]): Entry | undefined {
  const [position, setPosition] = useState(0)
  const { length } = list
  useEffect(() => {
    if (length < 2) return
    const timer = setInterval(() => setPosition((at) => (at + 1) % length), PERIOD)
    return () => clearInterval(timer)
  }, [length])
  return list[position % length]
}
