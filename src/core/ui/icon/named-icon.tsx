import type { IconDefinition } from '@fortawesome/free-solid-svg-icons'
import { useEffect, useState } from 'react'
import { GLYPHS, type IconName } from './glyphs'
import { Icon } from './icon'
import type { IconProps } from './icon-props'

type Props = Omit<IconProps, 'name'> & {
  name?: string | null
  /** Drawn without a name, and for a name that no icon has. */
  fallback: IconName
}

/**
 * An icon whose name comes from the backend. People at the console may write any name of the set,
 * so one that the build does not carry brings the whole set, after the page is drawn.
 */
export function NamedIcon({ name, fallback, ...look }: Props) {
  const [loaded, setLoaded] = useState<string>()
  const isMissing = Boolean(name) && !Object.hasOwn(GLYPHS, name!)

  useEffect(() => {
    if (!isMissing) return
    let isWanted = true
    addGlyph(name!).then(
      (isFound) => isFound && isWanted && setLoaded(name!),
      () => {},
    )
    return () => {
      isWanted = false
    }
  }, [name, isMissing])

  const isDrawn = name && (!isMissing || loaded === name)
  return <Icon name={isDrawn ? (name as IconName) : fallback} {...look} />
}

async function addGlyph(name: string) {
  const all: Record<string, unknown> = await import('@fortawesome/free-solid-svg-icons')
  const words = name.split('-').map((word) => word.charAt(0).toUpperCase() + word.slice(1))
  const glyph = all[`fa${words.join('')}`]
  if (glyph) Object.assign(GLYPHS, { [name]: glyph as IconDefinition })
  return Boolean(glyph)
}
