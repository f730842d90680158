import { Refusal } from '../core/answer'
import type { Account } from '../core/auth'
import type { Fields } from '../core/body'
import { DAY } from '../core/clock'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { type Agreement, agreementRecords, publishedOf } from './agreement-records'
import { firstAgreements } from './agreement-texts'
import { publishFirst, sign, signerOf } from './agreements'
import { firstContracts } from './contract-texts'

export type ContractKind = keyof typeof firstContracts

const KINDS = Object.keys(firstContracts) as ContractKind[]

/** The key under which the workbench keeps a contract that orders are signed with. */
const keyOf = (kind: ContractKind) => `order-${kind}`

/** The text of each contract that is signed with the next order. */
export const contractInForce = (db: Db, kind: ContractKind) =>
  publishedOf(db, db(agreementRecords).find({ key: keyOf(kind) }))

type Signing = { db: Db; now: number; caller: Account; body: Fields; request?: Request }

/**
 * Signs the contracts in force with an order, and gives the version of each. Refuses another one
 * than the family was shown: it reads that first.
 */
export function signContracts({ db, now, caller, body, request }: Signing, kinds: ContractKind[]) {
  const shown = (body.shownAgreements ?? {}) as Fields
  const signed: Partial<Record<ContractKind, string>> = {}
  for (const kind of kinds) {
    const version = contractInForce(db, kind)
    if (!version) continue
    if (shown[kind] !== undefined && shown[kind] !== version.versionNo) {
      const { name } = db(agreementRecords).get(version.agreementId)!
      const text = `《${name}》已更新，请重新阅读并勾选后提交`
      throw new Refusal(409, 'AGREEMENT_CHANGED', text)
    }
    sign(db, caller.id, version, { at: now, ...(request && signerOf(request)) })
    signed[kind] = version.versionNo
  }
  return signed
}

/** Whether orders are signed with a contract: no page shows any other. */
export const isForOrders = ({ key }: Agreement) => KINDS.some((kind) => keyOf(kind) === key)

/** An order without its contract would bind nobody, nor would a registration without its agreements. */
export function refuseToEnd(agreement: Agreement) {
  const isForLogin = firstAgreements.some(({ key }) => key === agreement.key)
  if (!isForLogin && !isForOrders(agreement)) return
  const need = isForLogin ? '登录需同意该协议' : '订单需签署该合同'
  throw new Refusal(409, 'CONTRACT_NEEDED', `${need}，不能直接下架，请发布新版本代替`)
}

export const orderContracts: Area = {
  name: 'order-contracts',
  seedsAfter: ['agreements'],
  settings(db, { now }) {
    for (const kind of KINDS) {
      const contract = { key: keyOf(kind), scope: 'family', category: 'contract' } as const
      publishFirst(db, { ...contract, ...firstContracts[kind] }, now - 90 * DAY)
    }
  },
}
