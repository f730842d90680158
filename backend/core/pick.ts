/** The fields of a record that an answer gives. What the record gains later stays out of it. */
export function pick<Item extends object, Field extends keyof Item>(
  record: Item,
  fields: readonly Field[],
) {
  const picked = {} as Pick<Item, Field>
  for (const field of fields) picked[field] = record[field]
  return picked
}
