import { createContext, use, useLayoutEffect, useRef, useState } from 'react'

/** What Enter does in the one-line inputs below: a form's frame provides it. */
export const SubmitContext = createContext<(() => void) | undefined>(undefined)

export const useSubmit = () => use(SubmitContext)

/** The same function at each drawing, or the fields that take it would all be drawn anew. */
export function useSteady(run: (() => void) | undefined) {
  const newest = useRef(run)
  useLayoutEffect(() => {
    newest.current = run
  })
  const [steady] = useState(() => () => newest.current?.())
  return run && steady
}
