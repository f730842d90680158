import type { CatalogItem } from './catalog-item'

/** The business blocks of the catalogue that have rules of their own. */
export const MEDICAL_BLOCK = 2
export const ADAPTATION_BLOCK = 4
export const CONSULT_BLOCK = 6
export const ACTIVITY_BLOCK = 7
export const HOUSEKEEPING_BLOCK = 8
export const COOKING_BLOCK = 9

/** Whether the platform only refers families to a service: there is nothing to book. */
export const isConsultOnly = ({
  biz_group,
  biz_form,
  biz_block,
  service_kind,
}: Pick<CatalogItem, 'biz_group' | 'biz_form' | 'biz_block' | 'service_kind'>) =>
  biz_group === 'consult' ||
  biz_form === 'consult' ||
  biz_block === CONSULT_BLOCK ||
  (biz_block === HOUSEKEEPING_BLOCK && service_kind === 'agency')
