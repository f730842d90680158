import { useSyncExternalStore } from 'react'

/** The name of a draft: who types what, for which ticket. */
export type DraftName = `${number | string}/${number}/${'reply' | 'ruling'}`

// Outside every screen: the inbox opens the desk anew, and the frame lets go of older pages.
const texts = new Map<DraftName, string>()
const listeners = new Set<() => void>()

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

function setDraft(name: DraftName, text: string | undefined) {
  if (text === undefined) texts.delete(name)
  else texts.set(name, text)
  for (const listener of listeners) listener()
}

/** The properties of a field whose text is kept until it is sent. `stored` shows until the first edit. */
export function useTicketDraft(name: DraftName, stored = '') {
  const typed = useSyncExternalStore(subscribe, () => texts.get(name))
  return { value: typed ?? stored, onChangeText: (text: string) => setDraft(name, text) }
}

/** Empties the field, unless something else was typed meanwhile. */
export function clearDraft(name: DraftName, text: string) {
  if (texts.get(name)?.trim() === text) setDraft(name, undefined)
}
