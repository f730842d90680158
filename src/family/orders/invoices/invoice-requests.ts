import { path, readList, write } from '@/core/api/request'
import type { InvoiceHeader, InvoiceHeaderBody } from '@/domain/orders/invoice-header'

export const familyInvoiceHeaders = {
  queryKey: ['family-invoice-headers'],
  queryFn: () => readList<InvoiceHeader>('/api/v1/family/invoices'),
}

export const addInvoiceHeader = ({ type, title, taxNo }: InvoiceHeaderBody) =>
  write('/api/v1/family/invoices', { body: { type, title: title.trim(), taxNo: taxNo.trim() } })

export const deleteInvoiceHeader = (id: number) =>
  write(path`/api/v1/family/invoices/${id}`, { method: 'DELETE' })
