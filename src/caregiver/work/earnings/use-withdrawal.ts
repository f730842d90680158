import { useRef, useState } from 'react'
import { ApiError, refusalText } from '@/core/api/api'
import { randomUUID } from '@/core/api/random-uuid'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { fmtYuan } from '@/core/format/format'
import { reloadShown } from '@/core/query/query-client'
import { useSending } from '@/core/use-sending'
import { askToWithdraw } from './earnings-requests'
import { amountOf, fmtNextDate } from './earnings-rules'
import { usePayoutAccounts } from './use-payout-accounts'

export type WithdrawalForm = ReturnType<typeof useWithdrawal>

/** A withdrawal from the opening of its sheet to the server's answer. */
export function useWithdrawal(available: number) {
  const choice = usePayoutAccounts()
  const [isOpen, setOpen] = useState(false)
  const [amountText, setAmountText] = useState('')
  const opening = useSending()
  const submission = useSending()
  // One key for all attempts until one is settled: a lost answer cannot lead to two withdrawals.
  const heldKey = useRef('')

  const open = () =>
    opening.send(async () => {
      setAmountText('')
      await choice.selectDefault()
      setOpen(true)
    })

  function succeed() {
    heldKey.current = ''
    setOpen(false)
    setAmountText('')
    void showAlert('申请成功', '提现申请已提交，等待平台财务审核（审核中金额将冻结）')
  }

  function fail(error: unknown) {
    const refusal = error instanceof ApiError ? error : undefined
    // The key may stand for an earlier request that did arrive: then it would be refused for ever.
    if (refusal?.status === 409) heldKey.current = ''
    if (refusal?.data?.code !== 'WITHDRAW_DAY_RESTRICTED') {
      return void showAlert('申请失败', refusalText(error))
    }
    const next = fmtNextDate(refusal.data.nextAvailableDate)
    void showAlert('今日非提现日', next ? `下次可提现：${next}` : '请留意提现日期规则后重试')
  }

  function submit() {
    const accountId = choice.selectedId
    const amount = amountOf(amountText)
    if (accountId === undefined) return void showAlert('提示', '请先绑定并选择提现账户')
    if (amount <= 0) return void showAlert('提示', '请输入正确的提现金额')
    if (amount > available) {
      return void showAlert('提示', `提现金额不能超过可提现余额 ${fmtYuan(available)}`)
    }
    void submission.send(async () => {
      if (!heldKey.current) heldKey.current = randomUUID()
      await askToWithdraw({ accountId, amount, idempotencyKey: heldKey.current }).then(
        succeed,
        fail,
      )
      // Also after a failure: only the answer may have been lost.
      void reloadShown()
    })
  }

  return {
    choice,
    isOpening: opening.isSending,
    isOpen,
    open,
    close: () => setOpen(false),
    amountText,
    setAmountText,
    isSubmitting: submission.isSending,
    submit,
  }
}
