/** Ids rise and are never used twice, also after a restart. */
export interface Row {
  id: number
}

class Among<Value> {
  constructor(readonly values: readonly Value[]) {}
}

/** Any of these values. A bare array would let a request's body widen a search. */
export const among = <const Value>(values: readonly Value[]) => new Among([...new Set(values)])

/** A filter that is not set. Unlike it, `undefined` asks for records without the field. */
export const ANY = Symbol('any')

/** What the fields of a record must be. */
export type Where<Item> = {
  [Field in keyof Item]?: Item[Field] | Among<Item[Field]> | typeof ANY
}

type Scalar = string | number | boolean | null | undefined
type Indexable<Item> = {
  [Field in keyof Item & string]-?: Item[Field] extends Scalar ? Field : never
}[keyof Item & string]

/** A field by which records are looked up, or several that are asked for together. */
export type Index<Item> = Indexable<Item> | readonly Indexable<Item>[]

/** Rising ids under the values that their records have in `fields`. */
interface Buckets {
  fields: readonly string[]
  ids: Map<string, number[]>
}

const fieldOf = (record: Row, field: string) => record[field as keyof Row] as unknown

/** The key of some values in an index. JSON alone would take undefined and NaN for null. */
const keyOf = (values: unknown[]) => JSON.stringify(values.map((value) => [typeof value, value]))

/** Rises with each change, also from one start to the next. */
let newest = Date.now()

/**
 * The records of one collection. Every change goes through `set`, a rollback too, and an index is
 * built from the records at its first use: so none is saved, and none can differ from them.
 */
export class IndexedRows {
  private readonly rows = new Map<number, Row>()
  private readonly indexes = new Map<string, Buckets>()
  /** Another number after each change, and a higher one. */
  state = 0

  get = (id: number) => this.rows.get(id)
  ids = () => [...this.rows.keys()]

  set(id: number, record: Row | undefined) {
    const before = this.rows.get(id)
    if (record) this.rows.set(id, record)
    else this.rows.delete(id)
    for (const index of this.indexes.values()) move(index, id, before, record)
    this.state = ++newest
  }

  /**
   * The fewest ids, rising, that an index has for `where`, and the test of the fields that this
   * index does not know, if there are any. The ids are good until the next change.
   */
  narrow(declared: readonly (readonly string[])[], where: object) {
    const wanted = new Map<string, readonly unknown[]>()
    for (const [field, value] of Object.entries(where)) {
      if (value !== ANY) wanted.set(field, value instanceof Among ? value.values : [value])
    }
    const [best] = [...declared, []]
      .filter((fields) => fields.every((field) => wanted.has(field)))
      .map((fields) => {
        const { ids } = this.index(fields)
        const buckets = combinations(fields.map((field) => wanted.get(field)!)).map(
          (values) => ids.get(keyOf(values)) ?? [],
        )
        return { fields, buckets, size: buckets.reduce((sum, { length }) => sum + length, 0) }
      })
      .sort((a, b) => a.size - b.size || b.fields.length - a.fields.length)
    const { fields, buckets } = best!
    const rest = [...wanted].filter(([field]) => !fields.includes(field))
    const hasRest = (record: Row) =>
      rest.every(([field, values]) => values.includes(fieldOf(record, field)))
    const ids: readonly number[] =
      buckets.length === 1 ? buckets[0]! : buckets.flat().sort((a, b) => a - b)
    return { ids, hasRest: rest.length > 0 ? hasRest : undefined }
  }

  private index(fields: readonly string[]) {
    let index = this.indexes.get(fields.join())
    if (!index) {
      index = { fields, ids: new Map() }
      for (const [id, record] of this.rows) move(index, id, undefined, record)
      this.indexes.set(fields.join(), index)
    }
    return index
  }
}

const combinations = (choices: (readonly unknown[])[]) =>
  choices.reduce<unknown[][]>(
    (heads, values) => heads.flatMap((head) => values.map((value) => [...head, value])),
    [[]],
  )

function move({ fields, ids }: Buckets, id: number, before?: Row, after?: Row) {
  const [from, to] = [before, after].map(
    (record) => record && keyOf(fields.map((field) => fieldOf(record, field))),
  )
  if (from === to) return
  if (from) {
    const bucket = ids.get(from)!
    bucket.splice(placeOf(bucket, id), 1)
    if (bucket.length === 0) ids.delete(from)
  }
  if (to) {
    const bucket = ids.get(to) ?? []
    bucket.splice(placeOf(bucket, id), 0, id)
    ids.set(to, bucket)
  }
}

/** Where an id stands, or would stand, among rising ones. */
function placeOf(ids: number[], id: number) {
  let low = 0
  let high = ids.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (ids[middle]! < id) low = middle + 1
    else high = middle
  }
  return low
}
