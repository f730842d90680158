import type { LoginAgreement } from '@/auth/login-flow'
import type { AppRole } from '@/core/logins/saved-logins'
import { cityIdOf } from '../caregiver/standing'
import { ownOr404 } from '../core/answer'
import { type Account, accounts } from '../core/auth'
import { DAY, localTime } from '../core/clock'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { senderOf } from '../core/sender'
import { readSetting } from '../core/settings'
import type { Db } from '../core/store'
import { serviceAddresses } from '../family/addresses'
import { cityNameOf, shortName } from '../location/cities'
import { lastPlaceOf } from '../location/reports'
import {
  type Agreement,
  type AgreementVersion,
  agreementRecords,
  agreementVersions,
  publishedOf,
  signatures,
} from './agreement-records'
import { firstAgreements } from './agreement-texts'
import { appRole } from './fields'

const roles = ['family', 'caregiver'] as const

/** The places in which the apps show an agreement to everybody. */
const POLICY_SLOTS = ['softwareLicense', 'privacy', 'userAgreement', 'personalInfo'] as const

export const agreements: Area = {
  name: 'agreements',
  routes(api) {
    api.get('/api/v1/agreements/login-list', 'public', ({ db, query }) => ({
      list: inEffect(db, appRole(query.get('role'))),
    }))

    api.get('/api/v1/agreements/policy', 'public', ({ db }) => {
      const chosen = (readSetting(db, 'platform_info') ?? {}) as Record<string, string>
      return {
        list: POLICY_SLOTS.flatMap((slot) => {
          const agreement = db(agreementRecords).get(Number(chosen[`${slot}AgreementId`]))
          const version = publishedOf(db, agreement)
          if (!agreement || !version) return []
          return {
            slot,
            ...pick(agreement, ['id', 'name', 'key']),
            ...pick(version, ['versionNo', 'content']),
            summary: newsOf(version),
          }
        }),
      }
    })

    api.get('/api/v1/agreements/effective', roles, ({ db, caller }) => ({
      list: inEffect(db, appRole(caller.role)).map((agreement) => {
        const { versionId } = agreement
        const signature = db(signatures).find({ accountId: caller.id, versionId })
        return { ...agreement, signedAt: signature && localTime(signature.signedAt) }
      }),
    }))

    // Contracts are listed by their orders.
    api.get('/api/v1/agreements/signed', roles, ({ db, caller }) => ({
      list: db(signatures)
        .list({ accountId: caller.id })
        .reverse()
        .flatMap(({ id, agreementId, versionId, signedAt }) => {
          const { name, key, category } = db(agreementRecords).get(agreementId) ?? {}
          if (category === 'contract') return []
          const versionNo = db(agreementVersions).get(versionId)?.versionNo
          const at = localTime(signedAt)
          return { id, agreementId, versionId, name, key, versionNo, signedAt: at }
        }),
      hasTexts: true,
    }))

    // What was signed can be read again, whatever is in force by now.
    api.get('/api/v1/agreements/:key/versions/:versionNo', 'public', ({ db, params }) => {
      const agreement = db(agreementRecords).find({ key: params.key })
      const version = db(agreementVersions).find({
        agreementId: agreement?.id ?? 0,
        versionNo: params.versionNo,
      })
      const { content } = ownOr404(version, ({ publishedAt }) => publishedAt !== undefined)
      return { content }
    })

    // Signed is what was shown: a newer version may have come out since, for which the next login asks.
    api.post('/api/v1/agreements/sign', roles, ({ db, now, caller, body, request }) => {
      const agreement = ownOr404(
        db(agreementRecords).get(Number(body.agreementId)),
        isFor(caller.role),
      )
      const version = ownOr404(
        db(agreementVersions).get(Number(body.versionId)),
        ({ agreementId, publishedAt }) => agreementId === agreement.id && publishedAt !== undefined,
      )
      sign(db, caller.id, version, { at: now, ...signerOf(request) })
      return { ok: true }
    })
  },
  settings(db, { now }) {
    const at = now - 90 * DAY
    for (const agreement of firstAgreements) {
      publishFirst(db, { ...agreement, versionNo: '1.0', category: 'agreement' }, at)
    }
  },
}

type First = Omit<Agreement, 'id'> & Pick<AgreementVersion, 'versionNo' | 'content'>

/** Puts in an agreement that the platform begins with. */
export function publishFirst(db: Db, { versionNo, content, ...agreement }: First, at: number) {
  const { id } = db(agreementRecords).insert(agreement)
  const version = db(agreementVersions).insert({
    agreementId: id,
    versionNo,
    changeType: 'initial',
    status: 'published',
    summary: '',
    content,
    editorName: '晴禾乐居',
    createdAt: at,
    publishedAt: at,
  })
  db(agreementRecords).update(id, { currentVersionId: version.id })
}

/** Where somebody signs from. */
export const signerOf = (request: Request) => ({
  ip: senderOf(request),
  agent: request.headers.get('user-agent')?.slice(0, 200),
})

/** Signs a version of an agreement, once. `agent` is what the browser says of itself. */
export function sign(
  db: Db,
  accountId: number,
  { id: versionId, agreementId }: AgreementVersion,
  { at, ip, agent }: { at: number; ip?: string; agent?: string },
) {
  const earlier = db(signatures).list({ accountId })
  if (earlier.some((one) => one.versionId === versionId)) return
  const cityId = cityIdOf(db, accountId)
  const { profile, phone } = db(accounts).get(accountId)!
  const city =
    lastPlaceOf(db, accountId, 'login')?.texts.city ??
    db(serviceAddresses).find({ accountId })?.city
  db(signatures).insert({
    accountId,
    name: profile.realName || profile.nickname || '',
    phone,
    agreementId,
    versionId,
    isFirst: !earlier.some((one) => one.agreementId === agreementId),
    signedAt: at,
    ip,
    cityId,
    region: cityNameOf(db, cityId) ?? (city ? shortName(city) : undefined),
    // A browser names its system in the first brackets.
    device: agent?.match(/\(([^)]+)\)/)?.[1] ?? agent,
  })
}

export const isFor =
  (role: Account['role']) =>
  ({ category, scope }: Agreement) =>
    category === 'agreement' && (scope === 'all' || scope === role)

/** What a version tells its readers of its changes. A rollback's note is for the workbench alone. */
const newsOf = ({ changeType, summary }: AgreementVersion) =>
  changeType === 'rollback' ? '' : summary

/** What somebody of this role accepts at login, as the apps read it. */
const inEffect = (db: Db, role: AppRole) =>
  db(agreementRecords)
    .list(isFor(role))
    .flatMap(({ id, name, currentVersionId }) => {
      const version = db(agreementVersions).get(currentVersionId ?? 0)
      if (!version?.publishedAt) return []
      const { versionNo, content, publishedAt } = version
      return {
        agreementId: id,
        versionId: version.id,
        versionNo,
        name,
        summary: newsOf(version),
        content,
        effectiveAt: localTime(publishedAt),
      } satisfies LoginAgreement
    })
