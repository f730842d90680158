import { diffArrays } from 'diff'

type DiffEntry = { type: 'eq' | 'del' | 'add'; text: string }

/** What turns the old text into the new one. A changed line is its old form, then its new one. */
export function diffLines(before?: string | null, after?: string | null): DiffEntry[] {
  const linesOf = (text?: string | null) => (text ?? '').split('\n')
  return diffArrays(linesOf(before), linesOf(after)).flatMap(({ added, removed, value }) =>
    value.map((text): DiffEntry => ({ type: added ? 'add' : removed ? 'del' : 'eq', text })),
  )
}
