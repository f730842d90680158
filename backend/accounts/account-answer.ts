import type { AdminAccount } from '@/console/accounts/admin-account'
import { type Account, hasPasswordLogin } from '../core/accounts'
import { localTime } from '../core/clock'
import { levelOf } from '../core/guard'
import { orgs } from '../core/orgs'
import { permissionsOf, shownGrants } from '../core/permissions'
import { pick } from '../core/pick'
import { regions } from '../core/regions'
import type { Db } from '../core/store'
import { versionOf } from '../core/versions'

/**
 * The city of an account. Headquarters' own have none, nor have companies that wait for approval.
 */
export const cityOfAccount = (db: Db, account: Account) =>
  levelOf(account) === 'hq' ? undefined : db(orgs).get(Number(account.profile.org?.id))?.cityId

/** A company that has filed has no role yet: it stands as what it has applied for. */
export const roleOf = ({ profile }: Account) => profile.adminRole ?? 'city_manager'

/** What staff edit of an account, in two forms. */
export const editedFields = (db: Db, account: Account) => ({
  ...pick(account.profile, ['name', 'adminRole', 'org']),
  phone: account.phone,
  ...shownGrants(db, account),
})

/** The instance that runs the city of an account now: its own, or that of whoever has taken over. */
export function runningInstance(db: Db, { regionId = 0 }: Account) {
  const region = db(regions).get(regionId)
  return region && db(regions).find({ cityId: region.cityId, isEnabled: true })
}

export function accountAnswer(db: Db, account: Account): AdminAccount {
  const { id, username = '', profile, regionId, createdAt } = account
  const org = db(orgs).get(Number(profile.org?.id))
  const running = runningInstance(db, account)
  return {
    id,
    username,
    name: profile.name ?? username,
    role: roleOf(account),
    account_type: profile.accountType ?? null,
    status: account.isDisabled ? 'disabled' : 'active',
    phone: account.phone ?? '',
    org_id: org?.id ?? null,
    org_name: org?.name ?? null,
    region_id: regionId ?? null,
    region_name: db(regions).get(regionId ?? 0)?.name ?? null,
    joins: running?.id === regionId ? undefined : running?.operator,
    register_status: account.registerStatus ?? null,
    register_reject_reason: account.rejectReason ?? '',
    allow_password_emergency: hasPasswordLogin(account),
    is_builtin: account.isBuiltin === true,
    was_master: account.wasMaster === true,
    wx_openid: account.outsideIds?.wechat ?? null,
    ...shownGrants(db, account),
    version: versionOf(editedFields(db, account)),
    permissionCodes: profile.adminRole ? permissionsOf(db, account) : {},
    created_at: createdAt ? localTime(createdAt) : null,
  }
}
