import { sampleCities } from '../location/cities'
import type { ItemRecord } from './items'
import { specials } from './sample-specials'

export type SampleItem = Omit<ItemRecord, 'id'>

/** Name, price in yuan, minutes, what is included, and the tools: both separated by "、". */
type ItemRow = readonly [string, number, number, string, string?]

/** Care at a hospital, on the way there, or out of doors. */
const AWAY = `
  住院陪护（12小时） 住院陪护（24小时） 外出就医陪同 出院首日居家安顿
  三甲医院陪诊（半天） 三甲医院陪诊（全天） 代问诊取药 检查报告代取
  外出陪同服务 代购代办服务 节日礼品食材采购 户外拍照视频拍摄`.split(/\s+/)

const everywhere = sampleCities.map(({ id }) => id)

/** Items that stand together in the price list: what they share, and a row for each. */
export const shelf = (
  shared: Pick<SampleItem, 'category_id' | 'biz_block' | 'cert_types'> & Partial<SampleItem>,
  rows: readonly ItemRow[],
): SampleItem[] =>
  rows.map(([name, price, duration_min, description, tools], index) => ({
    ...shared,
    name,
    price,
    duration_min,
    description,
    tools: tools?.split('、') ?? [],
    status: 'on',
    sort: (index + 1) * 10,
    city_ids: everywhere,
    is_away: AWAY.includes(name) || undefined,
    tech_rate_ref: 10,
    tech_rate_cap: 20,
    tech_floor_cap: 15,
    ...specials[name],
  }))
