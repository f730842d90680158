export type Phone = { phone: string; label: string }

export type SupportPhoneEntry = Phone & { id: number; updated_at?: string }

/** Whose list it is. A city account's own city is null. */
export type PhoneScope = { scope: 'hq' } | { scope: 'city'; cityId: number | null }

/** A list as it is edited, with its version. */
export type PhoneForm = { phones: Phone[]; version?: string }

/** What a save sends. It replaces the stored list whole. */
export type SupportPhoneList = PhoneScope & { phones: Phone[] }

export type CityOption = {
  cityId: number
  cityName: string
  regionId?: number
  regionName?: string
  /** A city without a status is "active"; any other status marks a disabled one. */
  status?: string
}

/** A city with its phones; one whose list could not be read has none. */
export type CityPhoneSummary = CityOption & { id: number; phones?: Phone[]; updatedAt?: string }
