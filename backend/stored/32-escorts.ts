import { collection, type Db, type Row } from '../core/store'

const items = collection<Row & { name: string; is_away?: boolean }>('catalog_items')

const AWAY = /住院|就医|陪诊|陪同|外出|户外|代[购办问取]|采购/

/** Of the services that take the elder out only the samples say so, and none that headquarters has added. */
export function sendEscorts(db: Db) {
  const isOne = ({ name, is_away }: { name: string; is_away?: boolean }) =>
    is_away === undefined && AWAY.test(name)
  for (const { id } of db(items).list(isOne)) db(items).update(id, { is_away: true })
}
