import { useSyncExternalStore } from 'react'
import { createSignal } from '@/core/signal'

/** The name of a draft: who types what, for which ticket. */
export type DraftName = `${number | string}/${number}/${'reply' | 'ruling'}`

// Outside every screen: the inbox opens the desk anew, and the frame lets go of older pages.
const texts = new Map<DraftName, string>()
const changes = createSignal()

function setDraft(name: DraftName, text: string | undefined) {
  if (text === undefined) texts.delete(name)
  else texts.set(name, text)
  changes.emit()
}

/** The properties of a field whose text is kept until it is sent. `stored` shows until the first edit. */
export function useTicketDraft(name: DraftName, stored = '') {
  const typed = useSyncExternalStore(changes.listen, () => texts.get(name))
  return { value: typed ?? stored, onChangeText: (text: string) => setDraft(name, text) }
}

/** Empties the field, unless something else was typed meanwhile. */
export function clearDraft(name: DraftName, text: string) {
  if (texts.get(name)?.trim() === text) setDraft(name, undefined)
}
