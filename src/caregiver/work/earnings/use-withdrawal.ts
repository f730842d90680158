import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { ApiError } from '@/core/api/api'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { payoutAccounts } from './earnings-requests'
import {
  fmtNextDate,
  roundedAmount,
  type WithdrawalValues,
  withdrawalErrors,
} from './earnings-rules'
import { usualAccount } from './payout-types'
import { useAskToWithdraw } from './use-ask-to-withdraw'

export type WithdrawalFlow = ReturnType<typeof useWithdrawal>

/** A withdrawal from the opening of its sheet to the server's answer. */
export function useWithdrawal(available: number) {
  const [isOpen, setOpen] = useState(false)
  // Read when the sheet opens and after a binding: the choice never moves under a finger.
  const accounts = useQuery({ ...payoutAccounts, enabled: false })
  const usual = accounts.isSuccess ? usualAccount(accounts.data) : undefined
  const form = useForm<WithdrawalValues>({ accountId: usual?.id, amount: '' }, (values) =>
    withdrawalErrors(values, available),
  )
  const ask = useAskToWithdraw()

  const opening = useAction(() => accounts.refetch(), {
    reload: false,
    onDone() {
      form.reset()
      setOpen(true)
    },
  })

  const submission = useAction(
    ({ accountId, amount }: WithdrawalValues) => ask({ accountId, amount: roundedAmount(amount) }),
    {
      done: { title: '申请成功', text: '提现申请已提交，等待平台财务审核（审核中金额将冻结）' },
      failed: failureOf,
      onDone: () => setOpen(false),
    },
  )

  return {
    accounts,
    form,
    isOpening: opening.isBusy,
    isOpen,
    open: () => void opening.run(),
    close: () => setOpen(false),
    async selectBound(id?: number) {
      const { data, isSuccess } = await accounts.refetch()
      form.set({ accountId: id ?? (isSuccess ? data.at(-1)?.id : undefined) })
    },
    isSubmitting: submission.isBusy,
    submit: () => form.submit(submission.run, inDialog),
  }
}

function failureOf(error: unknown) {
  if (!(error instanceof ApiError) || error.data?.code !== 'WITHDRAW_DAY_RESTRICTED') {
    return { title: '申请失败', otherwise: '请重试' }
  }
  const next = fmtNextDate(error.data.nextAvailableDate)
  return { title: '今日非提现日', text: next ? `下次可提现：${next}` : '请留意提现日期规则后重试' }
}
