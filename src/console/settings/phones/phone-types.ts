export type Phone = { phone: string; label: string }

export type SupportPhoneEntry = Phone & { id: number; updated_at?: string }

/** Whose list. A city account's own city is null. */
export type PhoneScope = { scope: 'hq' } | { scope: 'city'; cityId: number | null }

/** It replaces the stored list whole. */
export type SupportPhoneList = PhoneScope & { phones: Phone[] }

export type CityOption = {
  cityId: number
  cityName: string
  regionId?: number
  regionName?: string
  /** Missing counts as "active"; any other marks a disabled city. */
  status?: string
}

/** A city whose list could not be read has no `phones`. */
export type CityPhoneSummary = CityOption & { id: number; phones?: Phone[]; updatedAt?: string }
