import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'libsql'
import { ANY, among, collection, type Db, openStore } from './store'

interface Job {
  id: number
  city?: number | null
  status: string
  title: string
}

const jobs = collection<Job>('jobs', ['city', 'status', ['city', 'status']])
/** The same records as the levers reach them. */
const unindexed = collection<Job>('jobs')

const CITIES = [1, 2, 3, null, undefined]
const STATUSES = ['open', 'taken', 'done']

test('indexes say what a walk would, after changes, rollbacks and a restart', () => {
  const folder = mkdtempSync(join(tmpdir(), 'store-'))
  let store = openStore(join(folder, 'jobs.db'))
  let seed = 7
  const draw = <Value>(values: Value[]) => {
    seed = (seed * 48_271) % 2_147_483_647
    return values[seed % values.length]!
  }
  const ids = Array.from({ length: 30 }, (_, at) => at + 1)
  const change = (db: Db) => {
    const table = db(draw([jobs, unindexed]))
    const job = { id: draw(ids), city: draw(CITIES), status: draw(STATUSES), title: '' }
    if (draw([true, false, false])) table.remove(job.id)
    else table.put(job)
  }
  const compare = (db: Db) => {
    const all = ids.flatMap((id) => db(jobs).get(id) ?? [])
    const city = draw(CITIES)
    const other = draw(CITIES)
    const status = draw(STATUSES)
    expect(db(jobs).list()).toEqual(all)
    expect(db(jobs).list({ city, status })).toEqual(
      all.filter((job) => job.city === city && job.status === status),
    )
    expect(db(jobs).list({ city: among([city, other]), status: ANY })).toEqual(
      all.filter((job) => job.city === city || job.city === other),
    )
    expect(db(jobs).count({ city: Number.NaN })).toBe(0)
  }
  const fail = (db: Db) => {
    if (draw([true, false, false])) store.clear()
    change(db)
    compare(db)
    change(db)
    throw new Error('half-way')
  }

  for (let round = 1; round <= 200; round++) {
    expect(() => store.transact(fail)).toThrow('half-way')
    store.transact((db) => {
      change(db)
      expect(() => store.transact(fail)).toThrow('half-way')
      compare(db)
    })
    if (round % 50 > 0) continue
    const before = store.transact((db) => db(jobs).list())
    store.close()
    store = openStore(join(folder, 'jobs.db'))
    expect(store.transact((db) => db(unindexed).list())).toEqual(before)
  }
  store.close()
  rmSync(folder, { recursive: true })
})

const isWashing = ({ title }: Job) => title.includes('浴')
const byCity = (a: Job, b: Job) => a.city! - b.city!

test.each([
  // The search, the ids of its page, its total, and how many records it may look at.
  [{ limit: 2 }, [100, 99], 100, 0],
  [{ where: { city: 1, status: 'open' }, offset: 2, limit: 2 }, [3], 3, 0],
  [{ where: { city: among([1, 2]), status: 'open' }, limit: 3 }, [64, 63, 34], 6, 0],
  [{ where: { city: 1 }, offset: 40, limit: 20 }, [], 10, 0],
  [{ where: { city: among([]) } }, [], 0, 0],
  [{ where: { city: 1, title: '助餐' }, limit: 1 }, [93], 5, 10],
  [{ where: { city: 1 }, fits: isWashing, offset: 1, limit: 2 }, [33, 23], 5, 10],
  [{ where: { city: among([1, 2]) }, order: byCity, offset: 9, limit: 2 }, [3, 94], 20, 20],
])('a page copies itself and no more: %j', (search, ids, total, seen) => {
  const store = openStore(':memory:')
  store.transact((db) => {
    for (let id = 1; id <= 100; id++) {
      const status = id < 70 && id % 30 < 10 ? 'open' : 'done'
      db(jobs).insert({ city: (id + 8) % 10, status, title: id <= 50 ? '助浴' : '助餐' })
    }
  })
  const before = store.work()
  const page = store.transact((db) => db(jobs).page(search))
  expect([page.list.map(({ id }) => id), page.total]).toEqual([ids, total])
  expect(store.work()).toEqual({ seen: before.seen + seen, copied: before.copied + ids.length })
})

test('a save that ends its transaction by itself, as a full disk does, tells why', () => {
  const folder = mkdtempSync(join(tmpdir(), 'store-'))
  const file = join(folder, 'jobs.db')
  openStore(file).close()
  const sql = new Database(file)
  sql.exec(`CREATE TRIGGER full BEFORE INSERT ON records WHEN NEW.json LIKE '%too much%'
    BEGIN SELECT RAISE(ROLLBACK, 'no room'); END`)
  sql.close()

  const store = openStore(file)
  const add = (title: string) => store.transact((db) => db(jobs).insert({ status: 'open', title }))
  expect(() => add('too much')).toThrow('no room')
  expect(add('little').id).toBe(1)
  store.close()
  rmSync(folder, { recursive: true })
})

test('an answer goes on without a broken record, and a sum that moves money fails', () => {
  const log = jest.spyOn(console, 'error').mockImplementation()
  const store = openStore(':memory:')
  store.transact((db) => {
    const job = { status: 'open', title: 'Cook' }
    db(jobs).insert(job)
    const { id } = db(jobs).insert(job)
    db(jobs).update(id, { title: undefined })
  })
  const titled = (db: Db) =>
    db(jobs).sum(
      () => 1,
      {},
      ({ title }) => title.length > 0,
    )
  expect(store.answer(titled)).toBe(1)
  expect(() => store.transact(titled)).toThrow(TypeError)
  log.mockRestore()
})
