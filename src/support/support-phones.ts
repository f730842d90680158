interface SupportPhone {
  id: number
  phone: string
  label: string
}

/** The hotlines of a city and of headquarters. */
export interface SupportPhoneList {
  city: SupportPhone[]
  hq: SupportPhone[]
}
