import { replaceEqualDeep } from '@tanstack/react-query'
import { useState } from 'react'

/**
 * Gives the value; while there is none, the last that there was. Another `owner` gets nothing of
 * the one before.
 */
export function useLast<T>(value: T | undefined, owner?: string): T | undefined {
  const [last, setLast] = useState(value)
  const [lastOwner, setLastOwner] = useState(owner)
  if (owner !== lastOwner) {
    setLastOwner(owner)
    setLast(value)
    return value
  }
  // Values are compared by content: one that each render builds anew, as `allOf` does, would never
  // come to rest.
  if (value !== undefined && replaceEqualDeep(last, value) !== last) setLast(value)
  return value ?? last
}
