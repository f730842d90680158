import { useState } from 'react'
import { useTicker } from '../use-ticker'

const PERIOD = 3000

/** Gives one entry of a list after the other; nothing of an empty one. */
export function useRotation<Entry>(list: Entry[]): Entry | undefined {
  const [position, setPosition] = useState(0)
  const { length } = list
  useTicker(length > 1 && PERIOD, () => setPosition((at) => (at + 1) % length))
  return list[position % length]
}
