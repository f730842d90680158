import { entryIn } from '@/core/format/safe'
import { ADAPTATION_BLOCK, CONSULT_BLOCK, MEDICAL_BLOCK } from '@/domain/catalog/biz-blocks'
import type { CatalogItem } from '@/domain/catalog/catalog-item'

// What may be ticked together on a category page. The checkout and the list of all services have
// rules of their own, and differ on purpose.

export const MUTEX_GROUP_DESC = {
  medical: '专业医疗护理项目仅可本类内组合，不可与居家生活、文娱节日类服务混合下单',
  postop: '院后过渡套餐三者互斥，且不可叠加零散长护险服务，请单独下单',
  solo: '适老化改造、智能安全托管、医院陪诊类服务需单独下单，不可组合其他服务',
  activity: '社区集体场次活动需单独下单，不可与任何上门服务组合',
  consult: '康养生态服务仅支持提交咨询预约，不产生支付订单',
  block4: '适老化改造、智能安全托管类服务需单独下单，不可组合其他服务',
  block6: '康养生态服务仅支持提交咨询预约，不产生支付订单',
} as const

/**
 * Why services of two hospitals do not go together: none does what another one keeps for itself.
 */
export const OTHER_HOSPITAL = '所选服务为不同医院的专属项目，请分开下单'

type Ruled = Pick<CatalogItem, 'biz_block' | 'biz_group' | 'biz_form' | 'item_meta'>

const blockOf = ({ biz_block }: Ruled) => Number(biz_block) || 0
const groupOf = ({ biz_group }: Ruled) => biz_group || 'free'
export const isActivityForm = ({ biz_form }: Pick<Ruled, 'biz_form'>) => biz_form === 'activity'

/** Whether an item may join others at all. */
export const canCombine = (item: Ruled) =>
  !isActivityForm(item) &&
  !['solo', 'postop', 'consult'].includes(groupOf(item)) &&
  ![ADAPTATION_BLOCK, CONSULT_BLOCK].includes(blockOf(item))

/** Says why an item cannot join those that are ticked; nothing when it can. */
export function lockReason(ticked: readonly Ruled[], item: Ruled): string | undefined {
  if (!canCombine(item)) return aloneReason(item)
  const isMedical = blockOf(item) === MEDICAL_BLOCK
  const isTickedMedical = ticked.some((one) => blockOf(one) === MEDICAL_BLOCK)
  if (ticked.length > 0 && isMedical !== isTickedMedical) return MUTEX_GROUP_DESC.medical
  const owners = new Set([...ticked, item].map(ownerOf).filter(Boolean))
  return owners.size > 1 ? OTHER_HOSPITAL : undefined
}

/** The hospital that keeps an item for itself. */
export const ownerOf = ({ item_meta }: Pick<Ruled, 'item_meta'>) =>
  Number(item_meta?.provider_org_id) || undefined

function aloneReason(item: Ruled): string {
  const group = groupOf(item)
  if (blockOf(item) === CONSULT_BLOCK || group === 'consult') return MUTEX_GROUP_DESC.consult
  if (blockOf(item) === ADAPTATION_BLOCK) return MUTEX_GROUP_DESC.block4
  return entryIn(MUTEX_GROUP_DESC, group) ?? '该服务需单独下单'
}
