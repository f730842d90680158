import { LinkCard } from '@/console/kit'
import type { Path } from '@/core/router/route-table'
import { useLinkTo } from '@/core/router/safe-router'
import type { IconName } from '@/core/ui/icon/glyphs'

export type QuickLink = { icon: IconName; title: string; desc: string; path: Path }

export function QuickLinkCard({ path, ...card }: QuickLink) {
  return <LinkCard {...card} {...useLinkTo()(path)} />
}
