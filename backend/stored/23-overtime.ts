import { collection, type Db, type Row } from '../core/store'

const settings = collection<Row & { key: string; value: unknown }>('settings')

/** A service could be overtime before its booked time was over. From here on the default holds there. */
export function forgetHaste(db: Db) {
  const isHasty = ({ value }: { value: unknown }) => Number(value) < 1
  for (const { id } of db(settings).list({ key: 'service_overtime_ratio' }, isHasty)) {
    db(settings).remove(id)
  }
}
