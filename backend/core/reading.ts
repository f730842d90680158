import type { IndexedRows, Row, Where } from './indexes'

/** What fields cannot say, such as a keyword. It gets the stored record, and changes nothing. */
type Fits<Item> = (record: Readonly<Item>) => boolean

/** A search without an indexed field in `where` walks the whole collection: for small ones only. */
type Search<Item> = [where?: Where<Item>, fits?: Fits<Item>] | [fits: Fits<Item>]

/** A list without a limit is answered whole. */
export interface Paging {
  offset?: number
  limit?: number
}

interface PageSearch<Item> extends Paging {
  where?: Where<Item>
  fits?: Fits<Item>
  /**
   * The order of the list. The newest comes first among equals, and everywhere when this is
   * missing.
   */
  order?: (a: Readonly<Item>, b: Readonly<Item>) => number
}

/** Records are copied when they are handed out: changing one changes nothing here. */
export interface Reading<Item extends Row> {
  get(id: number): Item | undefined
  /** The oldest record that fits. */
  find(...search: Search<Item>): Item | undefined
  /** The newest record that fits. */
  last(...search: Search<Item>): Item | undefined
  /** All records that fit, the oldest first. */
  list(...search: Search<Item>): Item[]
  count(...search: Search<Item>): number
  /** Outside an answer a sum is whole or fails: money moves by it. */
  sum(amountOf: (record: Readonly<Item>) => number, ...search: Search<Item>): number
  /** A piece of a list, and how long all of it is. Join what is in `list`, not before. */
  page(search: PageSearch<Item>): { list: Item[]; total: number }
  /** Another number after each change, and a higher one. */
  state(): number
  /** What was made of records, by their ids. An answer goes on without a broken one, as lists do. */
  listed<Made extends Row>(made: Made[]): Made[]
}

/** How many records were looked at, and how many of them copied. */
export interface Work {
  seen: number
  copied: number
}

/** Copies what is stored, which is plain JSON: several times as fast as to write and parse it. */
export function copy<Value>(value: Value): Value {
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(copy) as Value
  const copied = { ...value }
  for (const key in copied) {
    if (typeof copied[key] === 'object') copied[key] = copy(copied[key])
  }
  return copied
}

/** Who reads many records goes on without one that is too broken for it. */
export interface Tolerance {
  /** Logs it once. Throws what was no fault of the record, such as a refusal. */
  leaveOut(record: Row, error: unknown): false
  /** Whether an answer is made of the records. What changes others has to have all of them. */
  isAnswering(): boolean
}

export function readingOf<Item extends Row>(
  rows: IndexedRows,
  indexes: readonly (readonly string[])[],
  work: Work,
  { leaveOut, isAnswering }: Tolerance,
): Reading<Item> {
  /** Records that become an answer, each by itself. */
  class Answered<One extends Row> extends Array<One> {
    override map<Result>(read: (record: One, at: number, all: One[]) => Result) {
      const results: Result[] = []
      for (const [at, record] of this.entries()) {
        try {
          results.push(read(record, at, this))
        } catch (error) {
          leaveOut(record, error)
        }
      }
      return results
    }
    override flatMap<Result>(
      read: (record: One, at: number, all: One[]) => Result | readonly Result[],
    ) {
      const results = this.map(read)
      return results.flat() as Result[]
    }
    override filter<Kept extends One>(
      fits: (record: One, at: number, all: One[]) => unknown,
    ): Kept[] {
      const kept = this.flatMap((...each) => (fits(...each) ? [each[0] as Kept] : []))
      return Answered.from(kept) as One[] as Kept[]
    }
    override sort(order: (a: One, b: One) => number) {
      // One that cannot even be compared with itself would stop all others.
      const whole = this.filter((record) => [order(record, record)])
      if (whole.length < this.length) this.splice(0, this.length, ...whole)
      return super.sort(order)
    }
  }
  const listed = <One extends Row>(records: One[]): One[] =>
    isAnswering() ? (Answered.from(records) as One[]) : records

  const stored = (id: number) => {
    work.seen++
    return rows.get(id) as Item
  }
  const get = (id: number | undefined) => {
    const record = id === undefined ? undefined : rows.get(id)
    if (record) work.copied++
    return record && copy(record as Item)
  }

  /** Candidates, with their test unless the index has said it all. */
  const narrow = ([first = {}, second]: Search<Item>) => {
    const [where, fits] = typeof first === 'function' ? [{}, first] : [first, second]
    const { ids, hasRest } = rows.narrow(indexes, where)
    const passes = (id: number, isWhole = false) => {
      const record = stored(id)
      if (hasRest?.(record) === false) return false
      try {
        return !fits || fits(record)
      } catch (error) {
        if (isWhole) throw error
        return leaveOut(record, error)
      }
    }
    return { ids, passes, isExact: !hasRest && !fits }
  }
  const matching = (search: Search<Item>, isWhole?: boolean) => {
    const { ids, passes, isExact } = narrow(search)
    return isExact ? ids : ids.filter((id) => passes(id, isWhole))
  }

  return {
    get,
    find(...search) {
      const { ids, passes } = narrow(search)
      return get(ids.find((id) => passes(id)))
    },
    last(...search) {
      const { ids, passes } = narrow(search)
      return get(ids.findLast((id) => passes(id)))
    },
    list: (...search) => listed(matching(search).map((id) => get(id)!)),
    count: (...search) => matching(search).length,
    sum: (amountOf, ...search) =>
      listed(matching(search, !isAnswering()).map(stored))
        .map((record) => amountOf(record))
        .reduce((sum, amount) => sum + amount, 0),
    page({ where, fits, order, offset = 0, limit = Number.POSITIVE_INFINITY }) {
      const found = matching([where, fits])
      const end = Math.max(0, found.length - offset)
      const ids = order
        ? listed(found.map(stored))
            .sort((a, b) => order(a, b) || b.id - a.id)
            .slice(offset, offset + limit)
            .map(({ id }) => id)
        : found.slice(Math.max(0, end - limit), end).reverse()
      return { list: listed(ids.map((id) => get(id)!)), total: found.length }
    },
    state: () => rows.state,
    listed,
  }
}
