import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { View } from 'react-native'
import { palette } from '@/core/ui/theme'
import { useReveal } from './page'

const FRAMED_MS = 2400
/** The pause before the scroll: what was open above the form has to go first. */
const SCROLL_AFTER_MS = 200
const ROOM_ABOVE = 96

type Located = { name: string } | undefined

/**
 * Leads from a problem to its part of a long form: hand `located` to every `Locatable`. It may begin
 * at one.
 */
export function useLocate(start?: string) {
  // An object, so that pointing at the same part again starts anew.
  const [located, setLocated] = useState<Located>(start === undefined ? undefined : { name: start })
  useEffect(() => {
    if (!located) return
    const timer = setTimeout(() => setLocated(undefined), FRAMED_MS)
    return () => clearTimeout(timer)
  }, [located])
  return { located, locate: (name: string) => setLocated({ name }) }
}

/** A part of a page or dialog. When it is located it is scrolled to and framed in amber. */
export function Locatable(props: { name: string; located: Located; children: ReactNode }) {
  const mark = props.located?.name === props.name ? props.located : undefined
  const view = useRef<View>(null)
  const reveal = useReveal()
  const show = useEffectEvent(() => reveal(view.current, ROOM_ABOVE))
  useEffect(() => {
    if (!mark) return
    const timer = setTimeout(() => show(), SCROLL_AFTER_MS)
    return () => clearTimeout(timer)
  }, [mark])
  return (
    <View ref={view} collapsable={false}>
      {props.children}
      {mark ? (
        <View
          testID={`located-${props.name}`}
          className="pointer-events-none absolute -inset-x-2 inset-y-0 rounded-lg border-2"
          style={{ borderColor: palette.located, backgroundColor: palette.locatedGround }}
        />
      ) : null}
    </View>
  )
}
