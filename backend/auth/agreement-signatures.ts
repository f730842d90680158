import type { AgreementSignature } from '@/content/console/agreements/agreement-types'
import { type Account, accounts } from '../core/auth'
import { localTime, secondOf } from '../core/clock'
import { csvAnswer } from '../core/csv'
import { HQ } from '../core/guard'
import { pagingOf } from '../core/paging'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import type { Paging } from '../core/reading'
import type { Db } from '../core/store'
import { agreementRecords, type Signature, signatures, versions } from './agreement-records'

const PATH = '/api/v1/admin/agreements/signatures'
const READERS = { ...HQ, roles: ['super_admin', 'hq_admin', 'hq_ops'] }

const HEAD = ['账号ID', '签署人', '身份', '协议', '版本', '签署时间', '登录IP', '区域', '设备']

/** Who has signed which version, for headquarters. */
export const agreementSignatures: Area = {
  name: 'agreement-signatures',
  routes(api) {
    api.get(PATH, READERS, ({ db, query }) => search(db, query, pagingOf(query)))

    api.get(`${PATH}/export`, READERS, ({ db, query }) => {
      const rows = search(db, query).list.map((one) => [
        one.account_id,
        one.account_name,
        one.account_type === 'caregiver' ? '护理员' : '用户',
        one.agreement_name,
        // A spreadsheet would read a bare 1.10 as 1.1.
        `v${one.version_no}`,
        secondOf(one.signed_at),
        one.ip,
        one.region_name,
        one.device,
      ])
      return csvAnswer([HEAD, ...rows])
    })
  },
}

function search(db: Db, query: URLSearchParams, paging: Paging = {}) {
  const words = query.get('q')?.trim()
  const role = query.get('accountType')
  const isSought = ({ profile, phone, ...account }: Account) =>
    (!role || account.role === role) &&
    (!words || [profile.realName, profile.nickname, phone].some((text) => text?.includes(words)))
  const fits = ({ accountId }: Signature) => {
    const account = db(accounts).get(accountId)
    return account !== undefined && isSought(account)
  }
  const { list, total } = db(signatures).page({ ...paging, fits: words || role ? fits : undefined })
  return { list: list.map((one) => listed(db, one)), total }
}

function listed(db: Db, signature: Signature): AgreementSignature {
  const account = db(accounts).get(signature.accountId)
  return {
    ...pick(signature, ['id', 'ip', 'device']),
    account_id: signature.accountId,
    account_name: account?.profile.realName || account?.profile.nickname,
    account_type: account?.role,
    agreement_name: db(agreementRecords).get(signature.agreementId)?.name ?? '',
    version_no: db(versions).get(signature.versionId)?.versionNo ?? '',
    signed_at: localTime(signature.signedAt),
    region_id: signature.cityId,
    region_name: signature.region,
  }
}
