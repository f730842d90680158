import { useState } from 'react'
import { fmtAmount, isPositive, parseNumber } from '@/console/kit'
import { type FormErrors, inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import type { AdminCaregiverRecord } from '../caregiver-record'
import { PERIOD_WORDS } from '../detail/periods'
import {
  type Adjustment,
  adjustFunds,
  type Decision,
  type NewBalance,
  reviewWithdrawal,
  settlePeriod,
  type Verdict,
} from './fund-requests'

export const ADJUSTMENT_LABELS = { add: '增加余额', deduct: '扣减余额' }

const EMPTY = { type: 'add' as Adjustment['type'], amount: '', remark: '' }

const adjustmentErrors = ({ amount, remark }: typeof EMPTY): FormErrors<typeof EMPTY> => ({
  amount: isPositive(amount) ? undefined : '请输入大于 0 的金额',
  remark: remark.trim() ? undefined : '操作备注为必填项，用于记录余额变动原因',
})

export type FundWrites = ReturnType<typeof useFundWrites>

/** The window's three writes. They live above its tabs, so that they outlast a change of tab. */
export function useFundWrites(caregiver: AdminCaregiverRecord) {
  const { id } = caregiver
  const form = useForm(EMPTY, adjustmentErrors)
  // What a write has answered holds until the list brings a newer row.
  const [answered, setAnswered] = useState<NewBalance & { after: AdminCaregiverRecord }>()
  const takeBalance = ({ balance }: NewBalance) => setAnswered({ balance, after: caregiver })

  const adjust = useAction((adjustment: Adjustment) => adjustFunds(id, adjustment), {
    confirm: ({ type, amount }) => ({
      title: '二次确认',
      text: `确认对该护工账户执行「${ADJUSTMENT_LABELS[type]}」${fmtAmount(amount)}？操作将永久记入流水日志不可删除。`,
      yes: '确认提交',
    }),
    done: '余额调整成功',
    onDone(answer) {
      takeBalance(answer)
      form.set({ amount: '', remark: '' })
    },
  })

  const decide = useAction((decision: Decision) => reviewWithdrawal(id, decision), {
    confirm: ({ withdrawal, reason }) =>
      reason
        ? undefined
        : {
            title: '提现审核',
            text: `确认通过护工发起的 ${fmtAmount(withdrawal.amount)} 提现申请？通过后将扣减账户余额并打款。${withdrawal.missing ? `申请后余额已减少，现不足 ${fmtAmount(withdrawal.missing)}，将由后续收入补足。` : ''}`,
            yes: '确认通过',
          },
    done: (_, { reason }) => (reason ? '提现申请已驳回' : '提现申请已通过'),
    onDone: takeBalance,
  })

  const settle = useAction((verdict: Verdict) => settlePeriod(id, verdict), {
    confirm: ({ period, reason }) => ({
      title: '二次确认',
      text: `确认对「${PERIOD_WORDS[period]}」的订单与资金流水执行「${reason ? '结算驳回' : '结算审核通过'}」？`,
      yes: '确认',
    }),
    done: ({ message }, { reason }) => message || (reason ? '已驳回' : '已同步至财务'),
  })

  return {
    balance: (answered?.after === caregiver ? answered.balance : undefined) ?? caregiver.balance,
    form,
    submitAdjust: () =>
      form.submit(
        ({ type, amount, remark }) =>
          adjust.run({ type, amount: parseNumber(amount) ?? 0, remark: remark.trim() }),
        inDialog,
      ),
    decide: decide.run,
    /** One of the two writes that move the balance is under way: the other one waits. */
    isBusy: adjust.isBusy || decide.isBusy,
    settle,
  }
}
