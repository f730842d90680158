import { badField, ownOr404, Refusal } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { ADMINS, type Granted, isAdmin, staffName } from '../core/guard'
import type { Grants } from '../core/permissions'
import { regions } from '../core/regions'
import type { Db } from '../core/store'
import { cityOfAccount, runningInstance } from './account-answer'
import { disableAccount, enableAccount, joinInstance } from './console-accounts'

export function assertAdministrator({ may }: Granted) {
  if (!may(ADMINS)) throw new Refusal(403, 'FORBIDDEN', '仅总部超管可创建或修改超管账号')
}

/** The console account that one of headquarters is about to change. */
export function accountToChange(call: Granted & { db: Db }, id: unknown) {
  const { db, cities } = call
  const account = ownOr404(
    db(accounts).get(Number(id)),
    (one) => one.role === 'admin' && cities.reaches(cityOfAccount(db, one)),
  )
  if (isAdmin(account)) assertAdministrator(call)
  return account
}

/** How the operation log names a console account. */
export const accountInLog = (account: Account) =>
  `「${staffName(account)}」（@${account.username}）`

export const isPermanent = ({ username, isBuiltin }: Account) => username === 'admin' || isBuiltin

/** Enables or disables an account. Tells what was done, for the operation log. */
export function setStatus(db: Db, caller: Account, account: Account, status: unknown) {
  if (status === 'disabled') {
    if (isPermanent(account)) throw badField('主账号与内置账号不可停用')
    if (account.id === caller.id) throw badField('不能停用当前登录的账号')
    disableAccount(db, account.id)
    return `停用${accountInLog(account)}`
  }
  if (status !== 'active') throw badField('参数 status 缺失或格式不正确')
  const { regionId } = account
  const region = regionId && (runningInstance(db, account) ?? operatingRegion(db, regionId))
  if (region && region.id !== regionId) joinInstance(db, account, region)
  enableAccount(db, account.id)
  return `启用${accountInLog(account)}`
}

export function operatingRegion(db: Db, id: number) {
  const region = db(regions).get(id)
  if (region?.isEnabled) return region
  throw new Refusal(409, 'REGION_STOPPED', '该城市的授权已撤销或已删除，请先恢复授权')
}

export function grantsOf(sent: unknown, known: ReadonlySet<string>): Grants {
  const isSound =
    typeof sent === 'object' &&
    sent !== null &&
    !Array.isArray(sent) &&
    Object.entries(sent).every(([key, isOn]) => known.has(key) && typeof isOn === 'boolean')
  if (!isSound) throw badField('包含无法授予的权限项')
  return sent as Grants
}
