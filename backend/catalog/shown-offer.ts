import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { monthOf, type ServicePackage } from '@/domain/catalog/service-package'
import { pick } from '../core/pick'
import { refuseUnseen } from '../core/versions'
import type { ActivitySession } from './activities'

// What a family gets for its money: a page shows it with its `version`, and the order names that.

export const contentOf = (item: CatalogItem) =>
  pick(item, ['id', 'name', 'description', 'duration_min', 'content_items'])

export const packageContent = (pack: ServicePackage) => ({
  visits: monthOf(pack)?.visits,
  items: pack.items.map((item) => pick(item, ['id', 'name', 'description', 'durationMin'])),
})

export const sessionContent = (
  session: Pick<ActivitySession, 'session_date' | 'session_time' | 'location'>,
) => pick(session, ['session_date', 'session_time', 'location'])

/** Refuses to sell something else than the family has read, also at the same price. */
export function refuseChangedOffer(request: Request | undefined, ...contents: object[]) {
  if (request) refuseUnseen(request, contents, '服务内容已更新，请查看最新内容后重新提交')
}
