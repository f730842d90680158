import { replaceEqualDeep } from '@tanstack/react-query'
import { useState } from 'react'

/** Gives the value; while there is none, the last that there was. */
export function useLast<T>(value: T | undefined): T | undefined {
  const [last, setLast] = useState(value)
  // By content: a value that each render builds anew, as `allOf` does, would never come to rest.
  if (value !== undefined && replaceEqualDeep(last, value) !== last) setLast(value)
  return value ?? last
}
