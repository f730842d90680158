import { collection, type Db, type Row } from './store'

/** A saved setting. Saving gives it a new id, so the highest id names the state of them all. */
interface Setting extends Row {
  key: string
  value: unknown
}

export const settings = collection<Setting>('settings')

export function saveSetting(db: Db, key: string, value: unknown) {
  const old = db(settings).find({ key })
  if (old) db(settings).remove(old.id)
  db(settings).insert({ key, value })
}

export const readSetting = (db: Db, key: string) => db(settings).find({ key })?.value
