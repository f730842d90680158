import { collection, type Row } from './store'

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
  /** Of a city: the instance that runs it, or did so last. */
  operatorId?: number
  /** Of an area: the id that addresses and caregivers know it by. */
  areaId?: number
  /** Of a hospital: a contracted institution whose staff carry out medical care. */
  provider?: {
    /** Its staff come to the home. */
    canDispatch: boolean
  }
}

export const orgs = collection<Org>('orgs', ['code', 'cityId'])

/** The root of the tree. */
export const HQ_ORG = { id: 10, name: '晴禾乐居总部', level: 'hq' } as const
