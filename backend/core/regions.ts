import { collection, type Row } from './store'

/**
 * A region instance: a city's back office, as headquarters has authorised it. Its id is not the
 * city's. A city may have several, of which one at most operates. `regions/open-city.ts` writes it.
 */
export interface Region extends Row {
  name: string
  province: string
  /** As the division tables have it: "成都市". */
  city: string
  /** The city, which is its organisation. */
  cityId: number
  /** The city's node, or one below it. */
  orgRootId: number
  /** The company that runs it, as the apps name it. */
  operator: string
  /** Whether the operator is a company of its own, not the platform. */
  isFranchise?: boolean
  /** The instance operates: it is neither revoked nor archived. */
  isEnabled: boolean
  createdAt?: number
  archivedAt?: number
  /** The city may change prices, and list or delist items, by itself. */
  allowLocalEdit: boolean
  /** The codes and modules that headquarters has taken from it: its master and staff lack them. */
  withheld?: string[]
  /** The accounts that its stop has disabled: a restore enables these and no others. */
  stoppedAccountIds?: number[]
}

export const regions = collection<Region>('regions')
