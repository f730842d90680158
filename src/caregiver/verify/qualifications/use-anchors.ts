import { useEffect, useRef, useState } from 'react'
import type { ScrollView, View } from 'react-native'
import type { Anchor } from './qualification-rules'

const SPACE_ABOVE = 64

/** Scrolls to the page's sections: on demand, and to `focus` after each load. */
export function useAnchors(focus: Anchor | undefined, loadedAt: number) {
  const scroller = useRef<ScrollView>(null)
  const content = useRef<View>(null)
  const sections = useRef<Partial<Record<Anchor, View | null>>>({})
  const [jump, setJump] = useState<{ to: Anchor; loadedAt: number }>()

  useEffect(() => {
    const asked = jump?.loadedAt === loadedAt ? jump.to : undefined
    const anchor = asked ?? focus
    if (!anchor) return
    // Measured only now: a browser does not tell of a section that has merely moved.
    const scroll = () =>
      content.current &&
      sections.current[anchor]?.measureLayout(content.current, (_, top) =>
        scroller.current?.scrollTo({ y: Math.max(0, top - SPACE_ABOVE), animated: true }),
      )
    const timer = setTimeout(scroll, asked ? 250 : 350)
    return () => clearTimeout(timer)
  }, [focus, jump, loadedAt])

  return {
    scroller,
    content,
    section: (anchor: Anchor) => (view: View | null) => {
      sections.current[anchor] = view
    },
    jumpTo: (to: Anchor) => setJump({ to, loadedAt }),
  }
}
