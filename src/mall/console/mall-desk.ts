import { useInspect, useMay } from '@/console/shell'
import { MALL_EDITORS, MALL_HQ_EDITORS } from '@/console/shell/rights'
import { useForm } from '@/core/form/use-form'
import type { StatusEntry } from '@/core/status/status'
import type { Owned, ReviewStatus } from './mall-types'

/** Who changes anything of the mall, if only a city's prices. */
const WRITERS = { codes: [...MALL_EDITORS.codes, 'mall.city_price'] }

/** For whom the account acts, for headquarters or else for a city, and whether it only reads. */
export function useMallDesk() {
  const may = useMay()
  return {
    isHq: may(MALL_HQ_EDITORS),
    isReadonly: useInspect().isReadonly || !may(WRITERS),
  }
}

/** Holds what the page remembers while its tabs and its editor come and go. */
export const usePageMemory = () =>
  useForm({ showsCategories: false, showsExtended: true, batchPrice: '', batchStock: '' })

export type PageMemory = ReturnType<typeof usePageMemory>

export const isOfHq = ({ source, city_id }: Owned) => (source ? source === 'hq' : city_id == null)

const MALL_REVIEW_STATUS = {
  pending: { text: '待总部审核', tone: 'warning' },
  approved: { text: '审核通过', tone: 'success' },
  rejected: { text: '审核驳回', tone: 'danger' },
} as const satisfies Record<ReviewStatus, StatusEntry>

export const reviewBadge = (status: ReviewStatus | undefined, otherwise: ReviewStatus) =>
  MALL_REVIEW_STATUS[status ?? otherwise] ?? MALL_REVIEW_STATUS[otherwise]
