import type { CatalogItem } from './catalog-item'

/**
 * A trial that is sold through an ad of the home only: alone, and to each family once. No list of
 * services offers it. An item becomes it by its name, and stays it under any other.
 */
export const isFirstTrial = ({
  name,
  is_first_trial = name === '首次体验上门助浴',
}: Pick<CatalogItem, 'name' | 'is_first_trial'>) => is_first_trial
