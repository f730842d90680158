import { collection, type Db, type Row } from './store'

/** A node of the organisation tree. A city's id is the city's id everywhere, a hospital's its own. */
export interface Org extends Row {
  name: string
  level: 'hq' | 'city' | 'district' | 'area' | 'station' | 'hospital'
  parentId?: number
  /** The city that it is, or lies in. */
  cityId?: number
  /** Its division: a city's own, and the district's of all below. */
  code?: string
  address?: string
  /** Of an area: its centre. */
  position?: { lat: number; lng: number }
  hospitalLevel?: string
  /** Of a hospital: the number at which families reach its staff. */
  phone?: string
  /** The instances in which it may serve; without any, its whole city. */
  serviceRegions?: number[]
  /** Of a city: its caregivers belong to certified companies, not to the platform. */
  isFranchise?: boolean
  /**
   * Of a city: the instances that have run it, each since its first day. The last one runs it, or did so
   * last.
   */
  operators?: { id: number; since: string }[]
  /** Of an area: the id that addresses and caregivers know it by. */
  areaId?: number
  /** Of a hospital: a contracted institution whose staff carry out medical care. */
  provider?: {
    /** Its staff come to the home. */
    canDispatch: boolean
  }
}

export const orgs = collection<Org>('orgs', ['code', 'cityId'])

/** Whose a record is, for good: the instance that ran its city when it came about. */
export interface Owner {
  /** None for what is headquarters' own. */
  city_id?: number
  operator_id: number | undefined
}

/**
 * The instance that runs a city, or ran it on a day. One that has stopped is still its last, and what was
 * before the first is the first one's.
 */
export function operatorIn(db: Db, city_id: number | undefined, day = '9') {
  const all = db(orgs).get(city_id ?? 0)?.operators
  return (all?.findLast(({ since }) => since <= day) ?? all?.[0])?.id
}

/** All that have run a city, and still do. */
export const operatorsOf = (db: Db, city_id: number) => [
  ...new Set(
    db(orgs)
      .get(city_id)
      ?.operators?.map(({ id }) => id),
  ),
]

/** The owner of what comes about in a city, or at headquarters. */
export const ownerIn = <City extends Owner['city_id']>(db: Db, city_id: City, day?: string) => ({
  city_id,
  operator_id: operatorIn(db, city_id, day),
})

/** Whether a record is headquarters', or that of whoever runs its city now. */
export const isPresent = (db: Db, { city_id, operator_id }: Readonly<Owner>) =>
  operator_id === operatorIn(db, city_id)

/** The root of the tree. */
export const HQ_ORG = { id: 10, name: '晴禾乐居总部', level: 'hq' } as const
