import type { BrowseHistoryItem } from './library-requests'

type Priced = Pick<BrowseHistoryItem, 'content_type' | 'price_mode' | 'price'>

export function priceLabel({ content_type, price_mode, price }: Priced) {
  if (content_type === 'article') return '资讯'
  // A course for members is not sold by itself: its price of 0 would read as a gift.
  if (price_mode === 'subscription') return '会员专享'
  if (price_mode === 'free' || price == null) return '免费'
  const yuan = Number(price)
  return `¥${Number.isInteger(yuan) ? yuan : yuan.toFixed(2)}`
}
