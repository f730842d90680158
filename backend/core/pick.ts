/** The fields of a record that an answer gives. What the record gains later stays out of it. */
export const pick = <Item extends object, Field extends keyof Item>(
  record: Item,
  fields: readonly Field[],
) => Object.fromEntries(fields.map((field) => [field, record[field]])) as Pick<Item, Field>
