import { isPositive, parseNumber } from '@/console/kit'
import type { FormErrors } from '@/core/form/use-form'
import type { RepriceBody } from '../order-types'

type RepriceForm = { amount: string; reason: string }

export const repriceErrors = ({ amount, reason }: RepriceForm): FormErrors<RepriceForm> => ({
  amount: isPositive(amount) ? undefined : '请输入合法的调价金额',
  reason: reason.trim() ? undefined : '请填写调价原因',
})

export const repriceBody = ({ amount, reason }: RepriceForm): RepriceBody => ({
  newAmount: String(parseNumber(amount)),
  reason: reason.trim(),
})
