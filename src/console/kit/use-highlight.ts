import { use, useEffect, useState } from 'react'
import { AdmittedContext } from './seen'

const HIGHLIGHT_MS = 2200

/** Points at a row for a moment. Hand `highlighted` to the table, which scrolls there. */
export function useHighlight() {
  // An object, so that pointing at the same row again starts anew.
  const [highlighted, setHighlighted] = useState<{ id: number | string }>()
  const isAdmitted = use(AdmittedContext)
  useEffect(() => {
    if (!highlighted || !isAdmitted) return
    const timer = setTimeout(() => setHighlighted(undefined), HIGHLIGHT_MS)
    return () => clearTimeout(timer)
  }, [highlighted, isAdmitted])
  return { highlighted, highlight: (id: number | string) => setHighlighted({ id }) }
}
