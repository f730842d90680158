import { Refusal } from '../../core/answer'
import type { Fields } from '../../core/body'
import { cents, yuan } from '../../core/money'

interface Range {
  fits(value: number): boolean
  text: string
  /** In yuan: kept in whole cents, as it is shown and charged. */
  isMoney?: true
}

export const NUMBER: Range = { fits: (value) => value >= 0, text: '不小于 0 的数字' }
export const AMOUNT: Range = { ...NUMBER, isMoney: true }
export const POSITIVE: Range = {
  fits: (value) => value >= 0.01,
  text: '大于 0 的数字',
  isMoney: true,
}
export const PERCENT: Range = { fits: (value) => value >= 0 && value <= 100, text: ' 0-100 的数字' }
export const WHOLE: Range = {
  fits: (value) => Number.isInteger(value) && value > 0,
  text: '大于 0 的整数',
}

/** A sent number, or its text. Null and an empty text are null; anything else is refused. */
export function numberIn(
  sent: unknown,
  label: string,
  { fits, text, isMoney }: Range,
): number | null {
  if (sent == null || String(sent).trim() === '') return null
  const value = typeof sent === 'number' || typeof sent === 'string' ? Number(sent) : Number.NaN
  if (!fits(value)) throw new Refusal(400, 'BAD_VALUE', `${label}需为${text}`)
  if (value > 1_000_000) throw new Refusal(400, 'BAD_VALUE', `${label}过大，请检查后重试`)
  return isMoney ? yuan(cents(value)) : value
}

/** The numbers that a body names: those that it leaves out stay as they are. */
export const sentNumbers = <Key extends string>(
  body: Fields,
  numbers: Record<Key, readonly [label: string, range: Range]>,
) =>
  Object.fromEntries(
    (Object.keys(numbers) as Key[])
      .filter((key) => key in body)
      .map((key) => [key, numberIn(body[key], numbers[key][0], numbers[key][1])]),
  ) as Partial<Record<Key, number | null>>

export function refuseOutside(
  price: number | null | undefined,
  { minPrice, maxPrice }: { minPrice?: number | null; maxPrice?: number | null },
) {
  if (price == null) return
  if (minPrice != null && price < minPrice) {
    throw new Refusal(400, 'BELOW_LIMIT', `售价不得低于最低限价 ¥${minPrice}`)
  }
  if (maxPrice != null && price > maxPrice) {
    throw new Refusal(400, 'ABOVE_LIMIT', `售价不得高于最高限价 ¥${maxPrice}`)
  }
}
