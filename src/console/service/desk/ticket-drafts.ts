import { useSyncExternalStore } from 'react'
import { ApiError } from '@/core/api/api'
import { randomUUID } from '@/core/api/random-uuid'

/** Who types what, for which ticket. */
export type DraftName = `${number | string}/${number}/${'reply' | 'ruling'}`

// Outside every screen: the inbox opens the desk anew, and the frame lets go of older pages.
const texts = new Map<DraftName, string>()
const inDoubt = new Map<DraftName, { text: string; key: string }>()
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

/** A text that got no answer may have arrived: sent again it keeps its key, and arrives once. */
export async function sendDraft(
  name: DraftName,
  text: string,
  send: (idempotencyKey: string) => Promise<unknown>,
) {
  const earlier = inDoubt.get(name)
  const key = earlier?.text === text ? earlier.key : randomUUID()
  inDoubt.set(name, { text, key })
  await send(key).catch((error) => {
    if (error instanceof ApiError && error.status < 500) inDoubt.delete(name)
    throw error
  })
  inDoubt.delete(name)
  // What was typed meanwhile stays.
  if (texts.get(name)?.trim() === text) setDraft(name, undefined)
}
