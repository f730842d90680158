import { collection, type Db, type Row } from '../../core/store'

/** What an invoice is made out for, as it stood when it was asked for. */
export interface Invoiceable {
  source: 'order' | 'withdrawal'
  ref_id: number
  ref_no: string
  payee: string
  amount_cents: number
  city_id?: number
}

export interface InvoiceRequest extends Row, Invoiceable {
  invoice_title: string
  /** Leaves the server masked only. */
  tax_no: string
  status: 'pending' | 'issued' | 'void'
  invoice_no?: string
  invoice_date?: string
  created_at: string
}

export const outputInvoices = collection<InvoiceRequest>('output_invoices', [
  'city_id',
  ['source', 'ref_id'],
])

/** Voids the invoice of an order that was refunded: its amount is no longer true, issued or not. */
export function voidInvoiceOf(db: Db, orderId: number) {
  const request = db(outputInvoices).find({ source: 'order', ref_id: orderId })
  if (request) db(outputInvoices).update(request.id, { status: 'void' })
}
