import { LinkCard } from '@/console/kit'
import type { Path } from '@/core/router/route-table'
import { useSafeRouter } from '@/core/router/safe-router'
import type { IconName } from '@/core/ui/icon/glyphs'

export type QuickLink = { icon: IconName; title: string; desc: string; path: Path }

export function QuickLinkCard({ path, ...card }: QuickLink) {
  const router = useSafeRouter()
  return <LinkCard {...card} onPress={() => router.push(path)} />
}
