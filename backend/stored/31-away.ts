import { collection, type Db, type Row } from '../core/store'

interface Item extends Row {
  name: string
  other_names?: string[]
  is_away?: boolean
}

const items = collection<Item>('catalog_items')

const AWAY = `
  住院陪护（12小时） 住院陪护（24小时） 外出就医陪同 出院首日居家安顿
  三甲医院陪诊（半天） 三甲医院陪诊（全天） 代问诊取药 检查报告代取
  外出陪同服务 代购代办服务 节日礼品食材采购 户外拍照视频拍摄`.split(/\s+/)

/** That a service takes the elder out was read from its name. From here on the service says so itself. */
export function sendAway(db: Db) {
  const isOne = ({ name, other_names = [], is_away }: Item) =>
    is_away === undefined && [name, ...other_names].some((one) => AWAY.includes(one))
  for (const { id } of db(items).list(isOne)) db(items).update(id, { is_away: true })
}
