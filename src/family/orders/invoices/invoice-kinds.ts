import type { RecordKind } from '@/core/ui/record-kind'
import type { InvoiceHeader } from '../invoice-header'

export const INVOICE_KINDS: Record<InvoiceHeader['type'], RecordKind> = {
  personal: { label: '个人抬头', icon: 'user', color: '#2E7D5F', bg: '#E8F5EE' },
  company: { label: '企业抬头', icon: 'building', color: '#1D5F8C', bg: '#E3F0F9' },
}
