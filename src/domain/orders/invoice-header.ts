/** The name under which invoices are made out. */
export interface InvoiceHeader {
  id: number
  type: 'personal' | 'company'
  title: string
  /** The tax number of a company. */
  tax_no: string
}

export interface InvoiceHeaderBody extends Pick<InvoiceHeader, 'type' | 'title'> {
  taxNo: string
}
