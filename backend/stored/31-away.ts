import { collection, type Db, type Row } from '../core/store'

interface Item extends Row {
  name: string
  other_names?: string[]
  is_away?: boolean
}

const items = collection<Item>('catalog_items')

const AWAY = /住院|出院首日|就医|陪诊|陪同|外出|户外|代[购办问取]|采购/

/** That a service takes the elder out was read from its name. From here on the service says so itself. */
export function sendAway(db: Db) {
  const isOne = ({ name, other_names = [], is_away }: Item) =>
    is_away === undefined && [name, ...other_names].some((one) => AWAY.test(one))
  for (const { id } of db(items).list(isOne)) db(items).update(id, { is_away: true })
}
