import type { LoginAgreement } from '@/auth/login-flow'
import type { AppRole } from '@/core/logins/saved-logins'
import { own } from '../core/answer'
import type { Account } from '../core/auth'
import { localTime } from '../core/clock'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { readSetting } from '../core/settings'
import { collection, type Db, type Row } from '../core/store'
import { firstAgreements } from './agreement-texts'
import { appRole } from './fields'

interface Agreement extends Row {
  key: string
  name: string
  /** Everybody accepts the agreements at login; contracts are signed for an order. */
  category: 'agreement' | 'contract'
  scope: AppRole | 'all'
  status: 'active' | 'disabled'
  /** The published version. */
  currentVersionId?: number
}

interface AgreementVersion extends Row {
  agreementId: number
  versionNo: string
  changeType: 'initial' | 'minor' | 'major' | 'rollback'
  status: 'draft' | 'published' | 'archived'
  summary: string
  /** Plain text, one paragraph per line. */
  content: string
  editorName: string
  createdAt: number
  publishedAt?: number
}

interface Signature extends Row {
  accountId: number
  agreementId: number
  versionId: number
  signedAt: number
}

const records = collection<Agreement>('agreements')
const versions = collection<AgreementVersion>('agreement_versions')
const signatures = collection<Signature>('agreement_signatures', ['accountId'])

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
          const agreement = db(records).get(Number(chosen[`${slot}AgreementId`]))
          const version = db(versions).get(agreement?.currentVersionId ?? 0)
          if (agreement?.status !== 'active' || !version?.publishedAt) return []
          return {
            slot,
            ...pick(agreement, ['id', 'name', 'key']),
            ...pick(version, ['versionNo', 'summary', 'content']),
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

    api.get('/api/v1/agreements/signed', roles, ({ db, caller }) => ({
      list: db(signatures)
        .list({ accountId: caller.id })
        .reverse()
        .map(({ id, agreementId, versionId, signedAt }) => ({
          id,
          agreementId,
          versionId,
          name: db(records).get(agreementId)?.name,
          versionNo: db(versions).get(versionId)?.versionNo,
          signedAt: localTime(signedAt),
        })),
    }))

    // Signed is what was shown: a newer version may have come out since.
    api.post('/api/v1/agreements/sign', roles, ({ db, now, caller, body }) => {
      const agreement = own(db(records).get(Number(body.agreementId)), isFor(caller.role))
      const version = own(
        db(versions).get(Number(body.versionId)),
        ({ agreementId, publishedAt }) => agreementId === agreement.id && publishedAt !== undefined,
      )
      const signature = { accountId: caller.id, agreementId: agreement.id, versionId: version.id }
      if (!db(signatures).find(signature)) db(signatures).insert({ ...signature, signedAt: now })
      return { ok: true }
    })
  },
  seed(db, { now }) {
    for (const { content, ...agreement } of firstAgreements) {
      const { id } = db(records).insert({ ...agreement, category: 'agreement', status: 'active' })
      const version = db(versions).insert({
        agreementId: id,
        versionNo: '1.0',
        changeType: 'initial',
        status: 'published',
        summary: '',
        content,
        editorName: '晴禾乐居',
        createdAt: now,
        publishedAt: now,
      })
      db(records).update(id, { currentVersionId: version.id })
    }
  },
}

const isFor =
  (role: Account['role']) =>
  ({ category, scope, status }: Agreement) =>
    category === 'agreement' && status === 'active' && (scope === 'all' || scope === role)

/** What somebody of this role accepts at login, as the apps read it. */
const inEffect = (db: Db, role: AppRole) =>
  db(records)
    .list(isFor(role))
    .flatMap(({ id, name, currentVersionId }) => {
      const version = db(versions).get(currentVersionId ?? 0)
      if (!version?.publishedAt) return []
      const { versionNo, summary, content, publishedAt } = version
      return {
        agreementId: id,
        versionId: version.id,
        versionNo,
        name,
        summary,
        content,
        effectiveAt: localTime(publishedAt),
      } satisfies LoginAgreement
    })
