import { parseNumber } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'

/** Why what was typed cannot be saved, as a dialog says it. */
export class Objection extends Error {
  constructor(
    text: string,
    readonly title = '提示',
  ) {
    super(text)
  }
}

/** What a form holds, and what is made of it to be stored. */
export type Typed<Values, Body> = { values: Values; body: Body }

/** Saves what `bodyOf` makes of a form, or tells its objection. */
export function saveIfValid<Values, Body>(
  form: { latest(): Values },
  bodyOf: (values: Values) => Body,
  save: (typed: Typed<Values, Body>) => unknown,
) {
  const values = form.latest()
  try {
    save({ values, body: bodyOf(values) })
  } catch (error) {
    if (!(error instanceof Objection)) throw error
    void showAlert(error.title, error.message)
  }
}

/** The number in a field; null for an empty one, and an `Objection` to what is none. */
export function numberIn(text: string, field: string) {
  const number = parseNumber(text)
  if (Number.isNaN(number)) throw new Objection(`${field}需为数字`)
  return number
}

export type TextsById = Record<string, string>

export const textsById = (numbers?: Record<string, number> | null): TextsById =>
  Object.fromEntries(Object.entries(numbers ?? {}).map(([id, value]) => [id, String(value ?? '')]))

/**
 * The numbers of several fields by id. An emptied field is left out; what is no longer among the
 * `options` stays as it was.
 */
export const numbersById = (
  texts: TextsById,
  options: { id: number; name: string }[],
  what: string,
): Record<string, number> =>
  Object.fromEntries(
    Object.entries(texts).flatMap(([id, text]) => {
      const name = options.find((option) => String(option.id) === id)?.name ?? id
      const number = numberIn(text, `「${name}」${what}`)
      return number === null ? [] : [[id, number]]
    }),
  )
