import { settlements } from '../caregiver/money/books'
import type { Collection, Db, Row } from '../core/store'
import { ledgerEntries, periodSettlements, profitWithdrawals } from '../finance/cities/city-records'
import { mallOrders } from '../mall/order-record'
import { mallProducts } from '../mall/product-record'
import { collectionAccounts } from '../payments/accounts/account-record'
import { outputInvoices } from '../payments/invoicing/invoice-record'
import { inputInvoices, taxCertificates } from '../payments/invoicing/register-records'
import { supportPhones } from '../support/phones'

/**
 * What belongs to whoever runs a city. It is marked when the city goes to another one: `former_id` is
 * the instance that it belongs to, and the present one's has none.
 */
interface Owned extends Row {
  city_id?: number
  former_id?: number
}

const OWNED: Collection<Owned>[] = [
  settlements,
  mallOrders,
  outputInvoices,
  inputInvoices,
  taxCertificates,
  profitWithdrawals,
  periodSettlements,
  ledgerEntries,
  collectionAccounts,
  mallProducts,
  supportPhones,
]

/** A city goes from one instance to another, which may have run it before. */
export function handOver(db: Db, city_id: number, from: number, to: number) {
  for (const owned of OWNED) {
    const left = db(owned).list({ city_id, former_id: undefined })
    const back = db(owned).list({ city_id, former_id: to })
    for (const { id } of left) db(owned).update(id, { former_id: from })
    for (const { id } of back) db(owned).update(id, { former_id: undefined })
  }
}
