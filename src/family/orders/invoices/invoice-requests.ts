import { api } from '@/core/api/api'
import { safeArray, safeCall } from '@/core/format/safe'
import type { InvoiceHeader, InvoiceHeaderBody } from '../invoice-header'

const INVOICES = '/api/v1/family/invoices'

export const familyInvoiceHeaders = {
  queryKey: ['family-invoice-headers'],
  queryFn: async () => safeArray<InvoiceHeader>(await safeCall(() => api(INVOICES), null)),
}

export const addInvoiceHeader = (body: InvoiceHeaderBody) => api(INVOICES, { method: 'POST', body })

export const deleteInvoiceHeader = (id: number) =>
  api(`${INVOICES}/${encodeURIComponent(id)}`, { method: 'DELETE' })
