import { useRef, useState } from 'react'
import { signAnew } from '@/core/api/sign-anew'

/** Where a film stood when it broke off. */
export interface Break {
  seconds: number
  wasPlaying: boolean
}

/** How soon a film breaks again for another reason than its address, in ms. */
const REST_MS = 60_000

/**
 * Gives the address of a film. It expires, also while the film plays, which then goes on under a
 * new one where it was.
 */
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
