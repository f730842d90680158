import { useState } from 'react'

/** The record whose dialog is open: `{opened.item && <Its record={opened.item} … />}`. */
export function useOpened<Item>() {
  const [item, setItem] = useState<Item>()
  return { item, open: (one: Item) => setItem(one), close: () => setItem(undefined) }
}
