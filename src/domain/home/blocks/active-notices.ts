import { chinaToday } from '@/core/format/china-time'
import { listOf } from './block-rules'
import type { HomeBlock, HomeBlockLink } from './home-block'

interface Notice {
  text: string
  link?: HomeBlockLink | null
}

/** What a notice bar says today: its notices, else its own text, else nothing. */
export function getActiveNotices({ items, text, link }: HomeBlock<'noticeBar'>): Notice[] {
  const today = chinaToday()
  const active = listOf(items).filter(
    ({ text, enabled, startAt, endAt }) =>
      isWritten(text) &&
      enabled !== false &&
      (!startAt || startAt.slice(0, 10) <= today) &&
      (!endAt || endAt.slice(0, 10) >= today),
  )
  if (active.length > 0) return active
  return isWritten(text) ? [{ text, link }] : []
}

const isWritten = (text: unknown): text is string => typeof text === 'string' && text.trim() !== ''
