import { sampleCities } from '../location/cities'
import type { ItemRecord } from './items'
import { specials } from './sample-specials'

export type SampleItem = Omit<ItemRecord, 'id'>

/** Name, price in yuan, minutes, what is included, and the tools: both separated by "、". */
type ItemRow = readonly [string, number, number, string, string?]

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
    ...specials[name],
  }))
