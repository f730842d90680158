import { badField, Refusal } from '../core/answer'
import { isDay } from '../core/clock'

const WEIGHTS = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2]

/** The check character of an ID number's first 17 digits. */
export const checkCharacter = (digits: string) =>
  '10X98765432'[WEIGHTS.reduce((sum, weight, at) => sum + weight * Number(digits[at]), 0) % 11]

export const birthDateOf = (number: string) =>
  number.slice(6, 14).replace(/(....)(..)(..)/, '$1-$2-$3')

/** An ID number that can exist, with a capital X. */
export function soundIdNumber(text: string) {
  const number = text.trim().toUpperCase()
  const isSound =
    /^\d{17}[\dX]$/.test(number) &&
    isDay(birthDateOf(number)) &&
    checkCharacter(number) === number[17]
  if (!isSound) throw new Refusal(400, 'ID_NUMBER_INVALID', '身份证号不正确，请核对')
  return number
}

/** Refuses a date of birth that no calendar has, as a misread card brings it. */
export function refuseImpossibleBirth(sent: unknown) {
  if (typeof sent === 'string' && /^\d{4}-\d\d-\d\d$/.test(sent) && !isDay(sent)) {
    throw badField('出生日期不正确，请核对')
  }
}
