import { useRef, useState } from 'react'
import { signAnew } from '@/core/api/sign-anew'

/** Where a film stood when it broke off. */
export interface Break {
  seconds: number
  wasPlaying: boolean
}

/** A film that breaks again so soon is broken for another reason than its address. */
const REST_MS = 60_000

/** A film's address expires, also while it plays: it then goes on under a new one where it was. */
export function useFilm(url: string) {
  const [film, setFilm] = useState({ src: url, autoPlay: false })
  const renewedAt = useRef(Number.NEGATIVE_INFINITY)

  async function onBreak({ seconds, wasPlaying }: Break) {
    if (Date.now() - renewedAt.current < REST_MS) return
    renewedAt.current = Date.now()
    const fresh = await signAnew(url)
    if (fresh) setFilm({ src: `${fresh}#t=${seconds}`, autoPlay: wasPlaying })
  }

  return { ...film, onBreak }
}
