/** What a search answers. */
export interface SearchAnswer {
  /** What was searched for instead, when the keyword itself finds nothing. */
  corrected?: string | null
  /** Whether the platform does not search for the keyword. */
  blocked?: boolean
  groups: ResultGroup[]
}

export interface ResultGroup {
  type: string
  title: string
  items: ResultItem[]
}

export interface ResultItem {
  type: string
  /** The record's id, which is a text for some types. */
  id: number | string
  name: string
  sub?: string | null
  /** The price, which shows as it comes. */
  price?: number | string | null
  isHot?: boolean
  isMedical?: boolean
}

/** What is shown to somebody who has found nothing. */
export type HotRecommendation = Pick<ResultItem, 'id' | 'name' | 'price'>
