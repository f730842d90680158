/**
 * Whether a record says what a request would make it say. Somebody whose answer was lost presses
 * again, with a new idempotency key: that is no wish for a second record.
 */
export const saysAll = (record: object, fields: object) =>
  Object.entries(fields).every(
    ([name, value]) => JSON.stringify(record[name as keyof object]) === JSON.stringify(value),
  )
