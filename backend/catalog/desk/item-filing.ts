import { CONSULT_BLOCK, MEDICAL_BLOCK } from '@/domain/catalog/biz-blocks'
import type { ItemMeta } from '@/domain/catalog/catalog-item'
import type { ItemRecord } from '../items'
import { sampleItemTemplates } from './sample-templates'

/** By business block: its category, and the section of that category's page for what is new. */
const PLACES: Record<number, readonly [category: number, group?: string]> = {
  1: [1, 'home_mix'],
  2: [2, 'medical'],
  3: [3, 'rehab'],
  4: [5, 'reno'],
  5: [6, 'festival'],
  6: [4, 'consult'],
  7: [6, 'festival'],
  8: [7],
  9: [8],
}

type Filed = Pick<ItemRecord, 'biz_block' | 'sub_type' | 'item_meta'>

/** Where families find an item that is new, or new to its block. Its sub-type may name the section. */
export function filingOf({ biz_block, sub_type, item_meta }: Filed, isActivity = false) {
  const [category_id, usualGroup] = PLACES[biz_block]!
  const template = sampleItemTemplates.find(
    ({ bizBlock, subType }) => bizBlock === biz_block && subType === sub_type,
  )
  const biz_group = isActivity ? 'activity' : (template?.group ?? usualGroup)
  // The medical page goes by the tab, and every other page would show a tab's badges.
  const meta: ItemMeta = {
    ...item_meta,
    tab_key: biz_block === MEDICAL_BLOCK ? biz_group : undefined,
  }
  return {
    category_id,
    biz_group,
    biz_form: isActivity ? 'activity' : biz_block === CONSULT_BLOCK ? 'consult' : undefined,
    item_meta: meta,
  }
}
