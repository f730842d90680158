import type { FormErrors } from '@/core/form/use-form'
import { MOST_REVIEW_CHARACTERS } from '@/core/limits'
import type { PlatformScore, ReviewBody } from '@/domain/orders/order-review'

export type ReviewType = ReviewBody['reviewType']

export interface ReviewDraft {
  /** Of which goods it speaks; null until one of several is chosen. */
  productId?: number | null
  /** How many stars the family gives; 0 for none yet. So it is with the scores. */
  star: number
  /** The tags, in the order in which they were chosen. */
  tags: string[]
  content: string
  /** The addresses of the pictures. */
  images: string[]
  isAnonymous: boolean
  scores: Record<PlatformScore, number>
  /** What the family itself thinks of the platform as a whole. */
  ownPlatformStar: number
  platformContent: string
}

export const EMPTY_REVIEW: ReviewDraft = {
  star: 0,
  tags: [],
  content: '',
  images: [],
  isAnonymous: false,
  scores: { responseSpeed: 0, serviceQuality: 0, afterSale: 0, priceTransparency: 0 },
  ownPlatformStar: 0,
  platformContent: '',
}

export const PLATFORM_SCORES: { key: PlatformScore; label: string }[] = [
  { key: 'responseSpeed', label: '响应速度' },
  { key: 'serviceQuality', label: '服务专业性' },
  { key: 'afterSale', label: '售后保障' },
  { key: 'priceTransparency', label: '价格透明度' },
]

const TAGS: Record<ReviewType, Record<'bad' | 'medium' | 'good', string[]>> = {
  service: {
    bad: ['不专业', '迟到', '态度差', '清洁不到位'],
    medium: ['服务一般'],
    good: ['服务专业', '准时上门', '态度友好', '清洁到位'],
  },
  mall: {
    bad: ['质量差', '发货慢', '有破损', '与描述不符'],
    medium: ['质量一般'],
    good: ['质量好', '发货快', '包装好', '性价比高'],
  },
}

const levelOf = (star: number) => (star > 3 ? 'good' : star === 3 ? 'medium' : 'bad')

export const levelLabel = (star: number) =>
  ({ good: '好评', medium: '中评', bad: '差评' })[levelOf(star)]

export const tagsFor = (type: ReviewType, star: number) => TAGS[type][levelOf(star)]

/** The mean of the single scores, as soon as there are all of them. */
export function platformStar({ scores, ownPlatformStar }: ReviewDraft): number {
  const all = Object.values(scores)
  if (all.includes(0)) return ownPlatformStar
  return Math.round(all.reduce((sum, score) => sum + score, 0) / all.length)
}

export function reviewErrors(
  type: ReviewType,
  { productId, star, scores, content }: ReviewDraft,
): FormErrors<ReviewDraft> {
  const isService = type === 'service'
  const noStar = isService ? '请先对护工服务进行星级评分' : '请先选择星级评分'
  return {
    productId: productId === null ? '请选择要评价的商品' : undefined,
    star: star === 0 ? noStar : undefined,
    scores:
      isService && Object.values(scores).includes(0) ? '请完成平台服务的分项星级评分' : undefined,
    content:
      content.length > MOST_REVIEW_CHARACTERS
        ? `评价文字不能超过${MOST_REVIEW_CHARACTERS}字`
        : undefined,
  }
}

export function reviewBody(reviewType: ReviewType, orderId: number, form: ReviewDraft): ReviewBody {
  const { productId, star, content, images, isAnonymous, scores, platformContent } = form
  // Tags that were chosen under other stars are left out: a good review must not call anybody rude.
  const tags = form.tags.filter((tag) => tagsFor(reviewType, star).includes(tag))
  const said = { reviewType, orderId, tags, content, images, isAnonymous }
  if (reviewType === 'mall') return { ...said, star, productId: productId ?? undefined }
  return {
    ...said,
    caregiverStar: star,
    caregiverTags: tags,
    caregiverContent: content,
    caregiverImages: images,
    caregiverAnonymous: isAnonymous,
    ...scores,
    platformStar: platformStar(form),
    platformContent,
  }
}
