import type { IdCardRecord } from '@/console/kit'
import { birthDateOf } from './id-number'

type Card = { number?: string; details?: Record<string, string> }

/** What staff read of an ID card. Only some of them may see all of its number. */
export function cardAnswer({ number, details = {} }: Card, seesNumber: boolean): IdCardRecord {
  const birthDate = details.birthDate ?? (number && birthDateOf(number))
  return {
    // The birth date is shortened: with the card's county, a whole one would fill in every digit
    // that the number's mask hides.
    birth_date: seesNumber ? birthDate : birthDate && `${birthDate.slice(0, 4)}-**-**`,
    gender: details.gender,
    nationality: details.nationality,
    authority: details.authority,
    valid_period: details.validPeriod,
    valid_from: details.validFrom,
    valid_until: details.validUntil,
    address_masked: details.address && `${details.address.slice(0, 6)}****`,
  }
}
