import type { RecordKind } from '@/core/ui/record-kind'
import type { InvoiceHeader } from '@/domain/orders/invoice-header'

export const INVOICE_KINDS: Record<InvoiceHeader['type'], RecordKind> = {
  personal: { label: '个人抬头', icon: 'user', tone: 'brand' },
  company: { label: '企业抬头', icon: 'building', tone: 'navy' },
}
