/** A table's entry for a code of the backend. Nothing for an unknown one, "constructor" included. */
export const entryIn = <Entry>(table: Record<string, Entry>, code: string | null | undefined) =>
  typeof code === 'string' && Object.hasOwn(table, code) ? table[code] : undefined
