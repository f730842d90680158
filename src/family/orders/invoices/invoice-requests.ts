import { create, path, readList, write } from '@/core/api/request'
import type { InvoiceHeader, InvoiceHeaderBody } from '@/domain/orders/invoice-header'

const INVOICES = '/api/v1/family/invoices'

export const familyInvoiceHeaders = {
  queryKey: ['family-invoice-headers'],
  queryFn: () => readList<InvoiceHeader>(INVOICES),
}

export const addInvoiceHeader = ({ type, title, taxNo }: InvoiceHeaderBody) =>
  create(INVOICES, { body: { type, title: title.trim(), taxNo: taxNo.trim() } })

export const deleteInvoiceHeader = (id: number) =>
  write(path`${INVOICES}/${id}`, { method: 'DELETE' })
