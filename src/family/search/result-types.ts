import { entryIn } from '@/core/format/safe'
import type { Path } from '@/core/router/safe-router'
import type { IconName } from '@/core/ui/icon/glyphs'
import type { Tone } from '@/core/ui/theme'
import type { ResultItem } from './search-result'

type Style = { icon: IconName; tone: Tone }

const STYLES: Record<string, Style> = {
  service: { icon: 'briefcase-medical', tone: 'brand' },
  housekeeping: { icon: 'broom', tone: 'info' },
  package: { icon: 'box-open', tone: 'orange' },
  activity: { icon: 'people-group', tone: 'plum' },
  festival: { icon: 'gift', tone: 'pink' },
  mall: { icon: 'bag-shopping', tone: 'navy' },
}

const styleOf = (type: string) => entryIn(STYLES, type)

export const groupStyle = (type: string) => styleOf(type) ?? STYLES.service!

export const rowStyle = (type: string): Style =>
  styleOf(type) ?? { icon: 'circle-info', tone: 'brand' }

/** The screen that orders or shows a result. Newer kinds of results may have none yet. */
export function targetRoute({
  type,
  id,
  name,
}: ResultItem): { path: Path; params: object } | undefined {
  switch (type) {
    case 'service':
    case 'festival':
      return { path: '/family/booking', params: { itemId: Number(id) } }
    case 'housekeeping':
      return { path: '/family/hk-item', params: { itemId: Number(id) } }
    case 'activity':
      return { path: '/family/activity', params: { itemId: Number(id) } }
    case 'consult':
      return { path: '/family/consult', params: { key: String(id), service: name } }
    case 'package':
      return { path: '/family/package', params: { id: Number(id) } }
    case 'mall':
      return { path: '/family/mall-product', params: { id: Number(id) } }
  }
}
