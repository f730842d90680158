import { collection, type Db, type Row } from '../core/store'

const regions = collection<
  Row & { operator: string; isFranchise?: boolean; enterpriseId?: number }
>('regions')
const enterprises = collection<Row & { name: string }>('certified_enterprises')

/**
 * A company stayed certified when its city was taken from it: an instance did not know which one runs it.
 * From here on it does. Both were named by the same grant.
 */
export function linkCompanies(db: Db) {
  for (const { id, operator } of db(regions).list({ isFranchise: true, enterpriseId: undefined })) {
    const company = db(enterprises).last({ name: operator })
    if (company) db(regions).update(id, { enterpriseId: company.id })
  }
}
