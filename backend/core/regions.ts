import { collection, type Row } from './store'

/** A city's back office, as headquarters has authorised it. Its id is not the city's. */
export interface Region extends Row {
  name: string
  province: string
  /** As the division tables have it: "成都市". */
  city: string
  /** The opened city; none before the platform works there. */
  cityId?: number
  isEnabled: boolean
}

export const regions = collection<Region>('regions')
