import { randomBytes } from 'node:crypto'
import { accounts } from '../core/auth'
import type { Scene } from '../core/levers'
import { HQ_ORG } from '../core/orgs'
import { listOf } from '../core/permissions'
import { hashPassword } from './passwords'

/**
 * Makes the one account of a platform that begins without sample data. Gives its password, which
 * nobody can read again; nothing where an account exists.
 */
export function addFirstAdmin(
  { db, now }: Scene,
  password = randomBytes(12).toString('base64url'),
): string | undefined {
  if (db(accounts).find({ role: 'admin' })) return undefined
  db(accounts).insert({
    role: 'admin',
    username: 'admin',
    passwordHash: hashPassword(password),
    registerStatus: 'approved',
    allowPassword: true,
    isBuiltin: true,
    createdAt: now,
    permissions: listOf('hq_admin'),
    profile: {
      name: '平台管理员',
      adminRole: 'hq_admin',
      accountType: 'super_admin',
      roleScope: 'hq',
      org: HQ_ORG,
    },
  })
  return password
}
