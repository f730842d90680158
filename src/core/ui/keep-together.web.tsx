import type { ReactNode } from 'react'

const WHOLE = { whiteSpace: 'nowrap' } as const

/**
 * Keeps a line from ending inside a piece, by a style: what is copied, searched for or read aloud
 * stays the plain text.
 */
export function keepTogether(pieces: string[]): ReactNode {
  return pieces.map((piece, at) =>
    at % 2 ? (
      <span key={at} style={WHOLE}>
        {piece}
      </span>
    ) : (
      piece
    ),
  )
}
