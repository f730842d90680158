import { safeArray } from '@/core/format/safe'
import type { CoreBlock } from '../composition'
import { bySort, type HomeContent } from '../home-content'

/** The switch that can turn an entry off in a city. */
const SWITCHES = new Map([
  ['community', 'community-activity'],
  ['festival', 'festival-care'],
])

/** The entries that stand on the home today. */
export const quickEntriesOf = (
  { items }: CoreBlock<'quickEntries'>,
  { switches, today }: Pick<HomeContent, 'switches' | 'today'>,
) =>
  safeArray(items)
    .filter((entry) => entry?.enabled)
    .filter(({ key = '' }) => switches[SWITCHES.get(key) ?? ''] !== false)
    .filter(({ startAt, endAt }) => !(startAt && startAt > today) && !(endAt && endAt < today))
    .sort(bySort)
