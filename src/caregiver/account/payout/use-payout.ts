import { useState } from 'react'
import { confirmAsync } from '@/core/dialogs/dialog-bus'
import { inDialog, useForm } from '@/core/form/use-form'
import { safeNumber } from '@/core/format/safe'
import { useAction } from '@/core/query/use-action'
import type { PayoutAccount, Withdrawal } from '../../work/earnings/earnings-records'
import { typedAmount, type WithdrawalValues } from '../../work/earnings/earnings-rules'
import { usualAccount } from '../../work/earnings/payout-types'
import { useAskToWithdraw } from '../../work/earnings/use-ask-to-withdraw'
import { useBinding } from './bind-account-sheet'
import { payoutErrors } from './payout-rules'

export type Payout = ReturnType<typeof usePayout>

/** The two sheets of the payout page, and what leads into them. */
export function usePayout(accounts: PayoutAccount[], available: number) {
  const [isWithdrawing, setWithdrawing] = useState(false)
  const [isBinding, setBinding] = useState(false)
  const bound = (id?: number) => accounts.find((account) => account.id === id)?.id
  // Money goes only to an account that the sheet shows as ticked.
  const form = useForm<WithdrawalValues>({ amount: '' }, (values) =>
    payoutErrors({ ...values, accountId: bound(values.accountId) }, available),
  )
  const select = (accountId?: number) => form.set({ accountId })

  const binding = useBinding((id) => {
    setBinding(false)
    if (id !== undefined) select(id)
  })
  const ask = useAskToWithdraw()
  const withdrawal = useAction(
    ({ accountId, amount }: WithdrawalValues) => ask({ accountId, amount: typedAmount(amount) }),
    {
      done: { title: '提交成功', text: '提现申请已提交，平台将在 1-3 个工作日内打款' },
      failed: { title: '提现失败', otherwise: '请稍后重试' },
      onDone() {
        setWithdrawing(false)
        form.set({ amount: '' })
      },
    },
  )

  function openBind() {
    binding.form.reset()
    setBinding(true)
  }

  function openWith(accountId?: number) {
    select(bound(accountId) ?? bound(form.latest().accountId) ?? usualAccount(accounts)?.id)
    setWithdrawing(true)
  }

  return {
    form,
    select,
    binding,
    isBusy: binding.isBusy || withdrawal.isBusy,
    isBinding,
    openBind,
    closeBind: () => setBinding(false),
    isWithdrawing,
    async openWithdraw() {
      if (accounts.length > 0) return openWith()
      const text = '支持支付宝 / 微信 / 银行卡，绑定后即可提现'
      if (await confirmAsync('请先绑定提现账户', text, '去绑定')) openBind()
    },
    handleReinitiate({ account_id, amount }: Withdrawal) {
      if (accounts.length === 0) return openBind()
      form.set({ amount: String(safeNumber(amount) || '') })
      openWith(account_id)
    },
    closeWithdraw: () => setWithdrawing(false),
    handleWithdraw: () => form.submit(withdrawal.run, inDialog),
  }
}
