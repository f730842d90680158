import { parseNumber } from '@/console/kit'
import { entryIn } from '@/core/format/safe'
import type { StatusEntry } from '@/core/status/status'
import type { IconName } from '@/core/ui/icon/glyphs'

type AccountKind = { name?: string; icon: IconName }

const KINDS: Record<string, AccountKind> = {
  wecom_qr: { name: '企微收款码', icon: 'qrcode' },
  corporate: { name: '对公账户', icon: 'building-columns' },
  bank: { name: '银行账户', icon: 'credit-card' },
}

export const accountKindOf = (type?: string): AccountKind =>
  entryIn(KINDS, type) ?? { icon: 'credit-card' }

/** The status of a profit withdrawal. The two lists have their own words for the same states. */
export function statusOf(
  status: string,
  words: { pending: string; approved: string },
): StatusEntry {
  if (status === 'pending') return { text: words.pending, tone: 'warning' }
  if (status === 'approved') return { text: words.approved, tone: 'success' }
  return { text: '已驳回', tone: 'danger' }
}

/** Typed yuan to the nearest cent, by way of the digits: 1.005 × 100 is a little under 100.5. */
export const roundedAmount = (text: string) => Math.round(Number(`${parseNumber(text)}e2`)) / 100
