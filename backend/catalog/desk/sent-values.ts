import { badField } from '../../core/answer'
import { type Fields, limitedText } from '../../core/body'

/** For each field of a record: its key in a body, and how that is read. */
type Readers<Record> = {
  [Field in keyof Record]?: readonly [string, (sent: unknown) => Record[Field]]
}

/** The changes that a body asks for. A key that it leaves out changes nothing. */
export const given = <Record>(body: Fields, readers: Readers<Record>) =>
  Object.fromEntries(
    Object.entries(readers as Readers<Fields>).flatMap(([field, reader]) =>
      reader && body[reader[0]] !== undefined ? [[field, reader[1](body[reader[0]])]] : [],
    ),
  ) as Partial<Record>

type Range = { least?: number; most?: number; whole?: boolean }

export function numberOf(sent: unknown, refusal: string, range: Range = {}) {
  const { least = 0, most = 1_000_000, whole } = range
  const fits = typeof sent === 'number' && sent >= least && sent <= most
  if (!fits || (whole && !Number.isInteger(sent))) throw badField(refusal)
  return sent
}

export const choiceOf =
  <const Value extends string>(values: readonly Value[], label: string) =>
  (sent: unknown) => {
    const value = values.find((one) => one === sent)
    if (!value) throw badField(`${label}不正确`)
    return value
  }

/** Short texts, each once. */
export function namesOf(sent: unknown, most: number, label: string) {
  if (!Array.isArray(sent)) throw badField(`${label}不正确`)
  const names = [...new Set(sent.map((name) => limitedText(name, 100, label)))].filter(Boolean)
  if (names.length > most) throw badField(`${label}最多 ${most} 条`)
  return names
}
