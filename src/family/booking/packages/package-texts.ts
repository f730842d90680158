import type { ServicePackage } from '@/domain/catalog/service-package'

const TAG_COLORS: Record<string, { bg: string; color: string }> = {
  引流体验: { bg: '#FEF3E2', color: '#B45309' },
  日常照护: { bg: '#E8F5EE', color: '#2E7D5F' },
  长护险重度: { bg: '#E0F2F7', color: '#0E7490' },
  院后专项: { bg: '#E3F0F9', color: '#1D5F8C' },
  医疗专项: { bg: '#E0F2F1', color: '#0F766E' },
  节日定制: { bg: '#FDE8EF', color: '#C2467B' },
}

export const tagColors = (tag?: string) =>
  TAG_COLORS[tag && Object.hasOwn(TAG_COLORS, tag) ? tag : '日常照护']!

/** The first three services by name. */
export const itemsText = ({ items }: Pick<ServicePackage, 'items'>) =>
  items
    .slice(0, 3)
    .map(({ name }) => name)
    .join('、') + (items.length > 3 ? ` 等${items.length}项` : '')

/** Minutes of one visit. */
export const minutesOf = ({
  total_duration,
  items,
}: Pick<ServicePackage, 'total_duration' | 'items'>) =>
  Number(total_duration) || items.reduce((sum, { durationMin }) => sum + (durationMin || 0), 0)

type Prices = Pick<ServicePackage, 'support_monthly' | 'price' | 'monthly_price' | 'times'>

/** What the price pays for, and what a month costs where one can be had. */
export function priceTexts({ support_monthly, monthly_price, times }: Prices) {
  const visits = times > 1 ? `（共${times}次）` : ''
  if (!support_monthly) return { unit: visits ? `/期${visits}` : '/次' }
  return { unit: '/次', monthly: monthly_price ? `包月¥${monthly_price}/期${visits}` : undefined }
}
