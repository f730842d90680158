import type { Org } from '../core/orgs'
import { regions } from '../core/regions'
import type { Db } from '../core/store'

/**
 * Whether a hospital serves families of its city at all. Its service area names instances, each of
 * which stands for the place that it runs or ran: the next operator changes nothing of it.
 */
export const servesItsCity = (db: Db, { cityId, serviceRegions = [] }: Org) =>
  serviceRegions.length === 0 || serviceRegions.some((id) => db(regions).get(id)?.cityId === cityId)
