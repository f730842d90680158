import type { Place } from '@/console/kit'

/** The words of finance's pagers, which show from the second page on; `unit` is what they count. */
export const pagerOf =
  (unit: string) =>
  ({ page, pages, total }: Place) =>
    pages > 1 && `第 ${page} / ${pages} 页（共 ${total} ${unit}）`

export const pager = pagerOf('条')
