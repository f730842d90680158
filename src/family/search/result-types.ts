import type { IconName } from '@/core/ui/icon/glyphs'
import type { ResultItem } from './search-result'

type Style = { icon: IconName; color: string }

const STYLES: Record<string, Style> = {
  service: { icon: 'briefcase-medical', color: '#2E7D5F' },
  package: { icon: 'box-open', color: '#C25E1E' },
  activity: { icon: 'people-group', color: '#6D4FC2' },
  festival: { icon: 'gift', color: '#D4569A' },
  mall: { icon: 'bag-shopping', color: '#2F6FA7' },
}

export const groupStyle = (type: string) => STYLES[type] ?? STYLES.service!

export const rowStyle = (type: string): Style =>
  STYLES[type] ?? { icon: 'circle-info', color: '#2E7D5F' }

/** The screen that orders or shows a result. Newer kinds of results may have none yet. */
export function targetRoute({ type, id }: Pick<ResultItem, 'type' | 'id'>) {
  switch (type) {
    case 'service':
    case 'festival':
      return { path: '/family/booking', params: { itemId: Number(id) } }
    case 'activity':
      return { path: '/family/activity', params: { itemId: Number(id) } }
    case 'consult':
      return { path: '/family/consult', params: { key: String(id) } }
    case 'package':
      return { path: '/family/package', params: { id: Number(id) } }
    case 'mall':
      return { path: '/family/mall-product', params: { id: Number(id) } }
  }
}
