import { useRef, useState } from 'react'
import { signAnew } from '@/core/api/sign-anew'

/** A film that breaks again so soon is broken for another reason than its address. */
const REST_MS = 60_000

type Place = { seconds: number; isPlaying: boolean }

/**
 * The address from which a film plays. It expires and lines break, also in mid-film: she goes on
 * where she was.
 */
export function useFilmAddress(address: string) {
  const [film, setFilm] = useState({ uri: address, seconds: 0, isPlaying: false, attempt: 0 })
  const [isBroken, setBroken] = useState(false)
  const renewedAt = useRef(Number.NEGATIVE_INFINITY)

  async function resume(place: Place) {
    renewedAt.current = Date.now()
    const uri = (await signAnew(address)) ?? film.uri
    setFilm((old) => ({ ...place, uri, attempt: old.attempt + 1 }))
    setBroken(false)
  }

  function onBreak(place: Place) {
    if (Date.now() - renewedAt.current < REST_MS) setBroken(true)
    else void resume(place)
  }

  return { film, isBroken, onBreak, resume }
}
