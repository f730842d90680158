import { collection, type Db, type Row } from '../core/store'

interface Account extends Row {
  phone?: string
  profile: { realName?: string; nickname?: string }
}

const accounts = collection<Account>('accounts')
const signatures = collection<Row & { accountId: number; name?: string; phone?: string }>(
  'agreement_signatures',
)

/**
 * Who had signed an agreement was read from the account, as it was at the time of reading. From here on
 * the signature says so itself.
 */
export function nameSigners(db: Db) {
  const isUnnamed = ({ name }: { name?: string }) => name === undefined
  db(signatures).each({}, isUnnamed, ({ id, accountId }) => {
    const { profile, phone } = db(accounts).get(accountId) ?? {}
    db(signatures).update(id, { name: profile?.realName || profile?.nickname || '', phone })
  })
}
