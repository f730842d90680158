import { parseNumber } from '@/console/kit'

type Rule = (number: number) => boolean

export const aboveZero: Rule = (number) => number > 0

export const from =
  (least: number, most = Infinity): Rule =>
  (number) =>
    number >= least && number <= most

export const wholeFrom =
  (least: number, most?: number): Rule =>
  (number) =>
    Number.isInteger(number) && from(least, most)(number)

/** A blank field holds no number, and meets no rule. */
export const holds = (text: string, rule: Rule) => rule(parseNumber(text) ?? Number.NaN)

/** For a field that may stay blank: `error` unless it is, or meets the rule. */
export const unless = (text: string, rule: Rule, error: string) =>
  text.trim() === '' || holds(text, rule) ? undefined : error
