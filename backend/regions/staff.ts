import { accounts } from '../core/accounts'
import type { Region } from '../core/regions'
import type { Db } from '../core/store'

/** The persons in charge of an instance: without one it has no working back office. */
export const mastersOf = (db: Db, { id }: Region) =>
  db(accounts).list({ regionId: id }, ({ profile }) => profile.accountType === 'region_master')
