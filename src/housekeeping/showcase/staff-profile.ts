/** A housekeeper as the showcase presents her. */
export interface HousekeepingStaffProfile {
  id: number
  name: string
  cityId: number
  cityName?: string
  /** This field is for the consoles alone. */
  avatarKey?: string | null
  avatar?: string | null
  photos?: string[]
  serviceItems?: string[]
  serviceArea?: string
  intro?: string
  /** Her years in the trade; 0 is not given. */
  years?: number
  certs?: string[]
  /** Her rating from 0 to 5. 0 is one, null is none. */
  rating?: number | null
  ordersDone?: number | null
  status?: string
  sort?: number
  /** The item that "预约TA" books. */
  hkItemId?: number | null
  /** Told to families: whether the rating was entered by staff, not counted. */
  ratingManual?: boolean
  ordersManual?: boolean
  /** This field is for the consoles alone. */
  version?: string
}
