import { type ReactNode, useLayoutEffect } from 'react'
import { ScopedVariables } from 'uniwind'
import { palette } from '@/core/ui/theme'

const { accent, deep, soft } = palette.hospital
const TEAL = { '--color-brand': accent, '--color-brand-deep': deep, '--color-brand-soft': soft }
const AT_ENTRANCE = { ...TEAL, '--color-page': soft }

/** The kit in the hospitals' colours. The login and the notice stand on a ground of their own. */
export function TealPalette({
  isEntrance,
  children,
}: {
  isEntrance: boolean
  children: ReactNode
}) {
  // The whole page takes the colours in a browser, where dialogs are drawn outside this tree.
  useLayoutEffect(() => {
    const style = globalThis.document?.documentElement?.style
    for (const [name, color] of Object.entries(TEAL)) style?.setProperty(name, color)
    return () => {
      for (const name of Object.keys(TEAL)) style?.removeProperty(name)
    }
  }, [])
  return <ScopedVariables variables={isEntrance ? AT_ENTRANCE : TEAL}>{children}</ScopedVariables>
}
