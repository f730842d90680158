import type { InvoiceHeader } from '@/domain/orders/invoice-header'
import { ownOr404, Refusal } from '../core/answer'
import { textField } from '../core/body'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'

interface Header extends Row {
  accountId: number
  type: 'personal' | 'company'
  title: string
  /** Of a company. */
  tax_no: string
}

export const invoiceHeaders = collection<Header>('invoice_headers', ['accountId'])

const PATH = '/api/v1/family/invoices'

export const invoices: Area = {
  name: 'invoice-headers',
  routes(api) {
    api.get(PATH, 'family', ({ db, caller }): InvoiceHeader[] =>
      db(invoiceHeaders)
        .list({ accountId: caller.id })
        .map((header) => pick(header, ['id', 'type', 'title', 'tax_no'])),
    )

    api.post(PATH, 'family', ({ db, caller, body }) => {
      const type = body.type === 'company' ? 'company' : 'personal'
      const tax_no = typeof body.taxNo === 'string' ? body.taxNo.trim().slice(0, 50) : ''
      if (type === 'company' && !tax_no) {
        throw new Refusal(400, 'TAX_NUMBER_MISSING', '企业抬头请填写税号')
      }
      const title = textField(body, 'title').trim().slice(0, 100)
      const header = { type, title, tax_no: type === 'company' ? tax_no : '' } as const
      return { ok: true, id: db(invoiceHeaders).insert({ ...header, accountId: caller.id }).id }
    })

    api.delete(`${PATH}/:id`, 'family', ({ db, caller, params }) => {
      const found = db(invoiceHeaders).get(Number(params.id))
      db(invoiceHeaders).remove(ownOr404(found, ({ accountId }) => accountId === caller.id).id)
      return { ok: true }
    })
  },
}
