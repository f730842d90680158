import { useGlyph } from './glyph-store'
import type { IconName } from './glyphs'
import { Icon } from './icon'
import type { IconProps } from './icon-props'

type Props = Omit<IconProps, 'name'> & {
  name?: string | null
  /** Drawn without a name, and for a name that no icon has. */
  fallback: IconName
}

/** An icon whose name comes from the backend. */
export function NamedIcon({ name, fallback, ...look }: Props) {
  const isKnown = useGlyph(name ?? '') !== undefined
  return <Icon name={isKnown ? (name as IconName) : fallback} {...look} />
}
