import type { AgreementSignature } from '@/content/console/agreements/agreement-types'
import { type Account, accounts } from '../core/auth'
import { localTime, secondOf } from '../core/clock'
import { type Columns, tableOf } from '../core/columns'
import { csvAnswer } from '../core/csv'
import { HQ } from '../core/guard'
import { maskedPhone } from '../core/masks'
import { pagingOf } from '../core/paging'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import type { Paging } from '../core/reading'
import type { Db } from '../core/store'
import {
  agreementRecords,
  agreementVersions,
  type Signature,
  signatures,
} from './agreement-records'

const PATH = '/api/v1/admin/agreements/signatures'
const READERS = { ...HQ, roles: ['super_admin', 'hq_admin', 'hq_ops'] }

const COLUMNS: Columns<AgreementSignature> = {
  账号ID: (one) => one.account_id,
  签署人: (one) => one.account_name,
  身份: (one) => (one.account_type === 'caregiver' ? '护理员' : '用户'),
  协议: (one) => one.agreement_name,
  // A spreadsheet would read a bare 1.10 as 1.1.
  版本: (one) => `v${one.version_no}`,
  签署时间: (one) => secondOf(one.signed_at),
  登录IP: (one) => one.ip,
  区域: (one) => one.region_name,
  设备: (one) => one.device,
}

/** Who has signed which version, for headquarters. */
export const agreementSignatures: Area = {
  name: 'agreement-signatures',
  routes(api) {
    api.get(PATH, READERS, ({ db, query }) => search(db, query, pagingOf(query)))

    api.get(`${PATH}/export`, READERS, ({ db, query }) =>
      csvAnswer(tableOf(COLUMNS, search(db, query).list)),
    )
  },
}

function search(db: Db, query: URLSearchParams, paging: Paging = {}) {
  const words = query.get('q')?.trim()
  const role = query.get('accountType')
  // Whoever asks may know the signer by the name and number of then or of today.
  const fits = ({ accountId, ...then }: Signature) => {
    const { profile, ...now }: Partial<Account> = db(accounts).get(accountId) ?? {}
    const known = [then.name, then.phone, profile?.realName, profile?.nickname, now.phone]
    return (!role || now.role === role) && (!words || known.some((text) => text?.includes(words)))
  }
  const { list, total } = db(signatures).page({ ...paging, fits: words || role ? fits : undefined })
  return { list: list.map((one) => listed(db, one)), total }
}

function listed(db: Db, signature: Signature): AgreementSignature {
  const { profile, role }: Partial<Account> = db(accounts).get(signature.accountId) ?? {}
  // Most sign with their first login, and say only later who they are.
  const name = signature.name || profile?.realName || profile?.nickname
  return {
    ...pick(signature, ['id', 'ip', 'device']),
    account_id: signature.accountId,
    account_name: name || maskedPhone(signature.phone),
    account_type: role,
    agreement_name: db(agreementRecords).get(signature.agreementId)?.name ?? '',
    version_no: db(agreementVersions).get(signature.versionId)?.versionNo ?? '',
    signed_at: localTime(signature.signedAt),
    region_id: signature.cityId,
    region_name: signature.region,
  }
}
