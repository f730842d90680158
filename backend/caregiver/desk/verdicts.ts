import { REVIEWERS } from '@/console/shell/rights'
import { enrolNewcomer } from '../../academy/members'
import { badField, Refusal } from '../../core/answer'
import type { Account } from '../../core/auth'
import { type Fields, switchField, trimmedText } from '../../core/body'
import type { Scene } from '../../core/levers'
import type { Area } from '../../core/platform'
import { refuseOutdated } from '../../core/versions'
import { tell } from '../../notices/notices'
import { decideOnboarding, tellVerdict } from '../qualify/reviewers'
import { changeProfile, changeRecord, inReviewAgain, isWaiting, recordOf } from '../record'
import { caregiverNameOf, judgedPapers, ownCaregiver } from './caregiver-rows'

/** The reason of a rejection; nothing for an approval. */
export function rejectionIn({ approve, reason }: Fields) {
  if (switchField(approve, '请选择审核结果')) return undefined
  if (!trimmedText(reason)) throw badField('请填写驳回原因')
  return trimmedText(reason)
}

export const verdictWords = (reject?: string) => (reject ? `驳回：${reject}` : '通过')

const whoIs = (account: Account) => caregiverNameOf(account) || `ID ${account.id}`

function decide(scene: Scene, account: Account, reject?: string) {
  if (!isWaiting(account)) {
    throw new Refusal(409, 'NOT_WAITING', `「${whoIs(account)}」已不在待审核状态，请刷新后重试`)
  }
  decideOnboarding(scene, account.id, reject)
  tellVerdict(scene, account.id, ['入驻资料'], reject)
  if (!reject) enrolNewcomer(scene, account.id)
}

/** Who may enter an elder's home. */
export const onboardingVerdicts: Area = {
  name: 'onboarding-verdicts',
  routes(api) {
    api.post(
      '/api/v1/admin/caregivers/:id/review',
      { ...REVIEWERS, action: '入驻审核' },
      (call) => {
        const account = ownCaregiver(call, call.params.id)
        refuseOutdated(call.request, judgedPapers(call.db, account))
        const reject = rejectionIn(call.body)
        decide(call, account, reject)
        call.logAs(`${whoIs(account)}${verdictWords(reject)}`)
        return { ok: true }
      },
    )

    // The batch is decided whole or not at all: the screen reports the whole selection as decided.
    api.post(
      '/api/v1/admin/caregivers/batch-review',
      { ...REVIEWERS, action: '批量入驻审核' },
      (call) => {
        const ids = Array.isArray(call.body.ids) ? [...new Set(call.body.ids.map(Number))] : []
        if (ids.length === 0) throw badField('请先勾选护理员')
        const reject = rejectionIn(call.body)
        const chosen = ids.map((id) => ownCaregiver(call, id))
        refuseOutdated(call.request, ...chosen.map((one) => judgedPapers(call.db, one)))
        for (const account of chosen) decide(call, account, reject)
        call.logAs(`${chosen.map(whoIs).join('、')}${verdictWords(reject)}`)
        return { ok: true }
      },
    )

    api.post(
      '/api/v1/admin/caregivers/:id/reopen-review',
      { ...REVIEWERS, action: '重新打开入驻审核' },
      (call) => {
        const { db, now, body, logAs } = call
        const account = ownCaregiver(call, call.params.id)
        const { id, profile } = account
        if (profile.status !== 'approved' && profile.status !== 'rejected') {
          throw new Refusal(409, 'NOT_DECIDED', '该记录尚未审核，无需重新打开')
        }
        changeProfile(db, id, { status: 'pending_review' })
        const { idCard } = recordOf(db, id)
        changeRecord(db, id, { isOnline: false, idCard: inReviewAgain(idCard) })
        const content = '您的入驻资料正在重新审核，审核通过前暂不能接新单。'
        tell(db, id, { type: 'system', topic: 'papers', title: '入驻资料重新审核', content }, now)
        logAs(`${whoIs(account)}：${trimmedText(body.reason)}`)
        return { ok: true }
      },
    )
  },
}
