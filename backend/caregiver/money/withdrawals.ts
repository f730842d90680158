import { own, Refusal } from '../../core/answer'
import { type Fields, textField } from '../../core/body'
import { localTime } from '../../core/clock'
import type { Scene } from '../../core/levers'
import { cents, moneyText, yuan } from '../../core/money'
import { tell } from '../../notices/notices'
import { scoreOf } from '../behavior-score'
import { balanceOf, isInReview, isReturned, type WithdrawalRecord, withdrawals } from './books'
import { payoutAccounts } from './payout-accounts'
import { withdrawRule } from './withdraw-rule'

/** Freezes the amount until finance has decided. A key stands for one request, for good. */
export function askToWithdraw({ db, now }: Scene, caregiver_id: number, body: Fields) {
  const idempotency_key = textField(body, 'idempotencyKey')
  const amount_cents = centsOf(body.amount, '提现金额')
  const account_id = Number(body.accountId)

  // Before all rules: the repeat of a request that was taken must not be refused for it.
  const first = db(withdrawals).find({ caregiver_id, idempotency_key })
  if (first) {
    const isRepeat = first.amount_cents === amount_cents && first.account_id === account_id
    if (isRepeat && !isReturned(first)) return first
    const text = `您此前已提交过一笔 ${moneyText(first.amount_cents)} 的提现申请，本次未重复提交，请查看提现记录`
    throw new Refusal(409, 'IDEMPOTENCY_KEY_REUSED', text)
  }

  if (scoreOf(db, caregiver_id).withdraw_blocked) {
    throw new Refusal(400, 'WITHDRAW_BLOCKED', '行为分过低，提现权限已被冻结，请联系客服')
  }
  const account = db(payoutAccounts).find({ id: account_id, caregiver_id })
  if (!account) throw new Refusal(404, 'ACCOUNT_NOT_FOUND', '提现账户不存在，请重新选择')
  const { canWithdrawToday, nextAvailableDate } = withdrawRule(db, now)
  if (!canWithdrawToday) {
    const text = `今日非提现日，下次可提现：${nextAvailableDate}`
    throw new Refusal(400, 'WITHDRAW_DAY_RESTRICTED', text, { nextAvailableDate })
  }
  if (db(withdrawals).find({ caregiver_id }, isInReview)) {
    throw new Refusal(409, 'WITHDRAW_PENDING', '您已有一笔待审核的提现申请，请等审核完成后再申请')
  }
  if (amount_cents > balanceOf(db, caregiver_id).available) {
    throw new Refusal(400, 'BALANCE_TOO_LOW', '提现金额不能超过可提现余额')
  }
  return db(withdrawals).insert({
    caregiver_id,
    amount_cents,
    account_id,
    account_type: account.type,
    account_label: account.label,
    account_no_masked: account.account_no,
    idempotency_key,
    status: 'pending',
    moves: [],
    created_at: localTime(now),
  })
}

/** In yuan. Far above what anybody earns, and far below where cents stop being exact. */
const MOST = 10_000_000

/** An amount that was sent in yuan: above nothing, and in whole cents. */
export function centsOf(amount: unknown, label: string) {
  if (typeof amount === 'number' && amount > 0 && amount < MOST && yuan(cents(amount)) === amount) {
    return cents(amount)
  }
  throw new Refusal(400, 'BAD_AMOUNT', `请输入正确的${label}`)
}

type Move = WithdrawalRecord['moves'][number]['to']

/** Above it an approval needs the owner's as well. */
const OWNER_ABOVE_CENTS = 5_000_000

const DECISIONS = {
  approve: { from: 'pending', to: 'approved' },
  reject: { from: 'pending', to: 'rejected' },
  ownerApprove: { from: 'pending_owner', to: 'approved' },
  ownerReject: { from: 'pending_owner', to: 'rejected' },
  pay: { from: 'approved', to: 'paid' },
  fail: { from: 'approved', to: 'failed' },
} as const satisfies Record<string, { from: Move; to: Move }>

/** What the caregiver is told: a title, and what follows the amount. */
const WORDS = {
  pending_owner: ['提现审核中', '已通过财务审核，因金额较大还需终审'],
  approved: ['提现审核通过', '已通过审核，等待打款'],
  rejected: ['提现被驳回', '未通过审核，金额已退回余额'],
  paid: ['提现已到账', '已打款，请留意到账'],
  failed: ['提现打款失败', '打款失败，金额已退回余额'],
} as const

interface Decided {
  /** The newest withdrawal without it. */
  id?: number
  decision: keyof typeof DECISIONS
  /** Of a rejection or a failed payout. */
  reason?: string
  /** The name of who decides. */
  by?: string
}

/** Every move of a withdrawal. As a lever it plays the owner and the cashier. */
export function decideWithdrawal({ db, now }: Scene, { id, decision, reason, by }: Decided) {
  const found = id === undefined ? db(withdrawals).last() : db(withdrawals).get(id)
  const withdrawal = own(found, () => true)
  const { caregiver_id, amount_cents, moves } = withdrawal
  if (withdrawal.status !== DECISIONS[decision].from || withdrawal.paid_at) {
    throw new Refusal(409, 'WITHDRAWAL_DECIDED', '该提现申请的状态已更新')
  }
  const isForOwner = decision === 'approve' && amount_cents > OWNER_ABOVE_CENTS
  const to = isForOwner ? 'pending_owner' : DECISIONS[decision].to
  const isRefused = to === 'rejected' || to === 'failed'
  // A refund may have taken income back since the request. An approved one is deducted already.
  if (!isRefused && balanceOf(db, caregiver_id).balance < (to === 'paid' ? 0 : amount_cents)) {
    throw new Refusal(409, 'BALANCE_TOO_LOW', '护理员余额已不足，请退回该申请')
  }
  const at = localTime(now)
  const reject_reason = isRefused ? reason?.trim() : undefined
  db(withdrawals).update(withdrawal.id, {
    ...(to === 'paid' ? { paid_at: at } : { status: to, handled_at: at }),
    reject_reason,
    moves: [...moves, { to, at, by }],
  })
  const [title, outcome] = WORDS[to]
  const why = reject_reason ? `。原因：${reject_reason}` : ''
  const content = `您申请的提现 ${moneyText(amount_cents)} ${outcome}${why}`
  tell(db, caregiver_id, { type: 'system', title, content }, now)
}
