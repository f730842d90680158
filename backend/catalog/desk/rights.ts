import { own } from '../../core/answer'
import type { Db } from '../../core/store'
import { catalogItems } from '../items'

export const CATALOG_READERS = { codes: ['mall.view', 'mall.edit'] } as const

/** Who keeps the national catalogue and the packages. */
export const HQ_EDITORS = {
  codes: [],
  roles: ['hq_admin', 'hq_finance', 'hq_ops', 'hq_qc'],
  hqOnly: true,
  notForCity: true,
} as const

/** The item of a path with `:id`. A deleted one is gone: 404. */
export const deskItem = ({ db, params }: { db: Db; params: Record<string, string | undefined> }) =>
  own(db(catalogItems).get(Number(params.id)), ({ is_deleted }) => !is_deleted)
