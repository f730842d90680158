import type { TravelMode } from '@/core/status/travel-mode'

export interface TravelFees {
  /** The ways to come. One without a fee is not configured. */
  modes?: { code: string; label?: string; fee?: number | null }[]
}

/** How the caregiver comes: the cheapest way that the city pays for. */
export function travelModeOf(isOn: boolean, fees: TravelFees | null | undefined): TravelMode {
  const isPaid = (code: TravelMode) =>
    fees?.modes?.some((mode) => mode.code === code && (mode.fee ?? null) !== null)
  if (!isOn) return 'walk'
  return (['public_transit', 'taxi'] as const).find(isPaid) ?? 'walk'
}
