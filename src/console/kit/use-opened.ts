import { useState } from 'react'

/**
 * The record whose dialog is open: `{opened.item && <Its record={opened.item} … />}`. A link may
 * open the `first`.
 */
export function useOpened<Item>(first?: Item) {
  const [item, setItem] = useState(first)
  return { item, open: (one: Item) => setItem(one), close: () => setItem(undefined) }
}
