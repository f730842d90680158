import type { ReactNode } from 'react'

const WORD_JOINER = '\u2060'

/**
 * Keeps a line from ending inside a piece. Phones know no style for it, only an invisible sign,
 * which must not get into what is copied.
 */
export function keepTogether(pieces: string[], isSelectable: boolean): ReactNode {
  return pieces
    .map((piece, at) => (at % 2 && !isSelectable ? [...piece].join(WORD_JOINER) : piece))
    .join('')
}
