import { useQueryClient } from '@tanstack/react-query'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { FormSheet } from '@/core/ui/form-sheet'
import { PageNote } from '@/core/ui/page-note'
import {
  AccountFields,
  type AccountValues,
  accountErrors,
  NEW_ACCOUNT,
} from '../../work/earnings/bind-sheet'
import { bindPayoutAccount, payoutAccounts } from '../../work/earnings/earnings-requests'
import { PAYOUT_TYPES } from '../../work/earnings/payout-types'
import { prepareChannelPage } from './channel-page'
import { type PayoutChannel, readAuthConfig, readAuthorizeUrl } from './payout-requests'
import { authFailure, authorisationLink, notConfigured } from './payout-rules'

type Binding = ReturnType<typeof useBinding>

function errorsOf(values: AccountValues) {
  const { label, accountNo, bankName } = accountErrors(values)
  if (values.type !== 'bank_card') return { label }
  return { label, accountNo: accountNo && '请填写银行卡号', bankName }
}

/** A bank card is typed; Alipay and WeChat are bound on their own page, and come with a reload. */
export function useBinding(onBound: (id?: number) => void) {
  const client = useQueryClient()
  const form = useForm(NEW_ACCOUNT, errorsOf)
  const card = useAction(
    async ({ label, accountNo, bankName }: AccountValues) => {
      // An account may have come through its channel since the list was read.
      const before = await client.fetchQuery(payoutAccounts)
      const { id } = await bindPayoutAccount({
        type: 'bank_card',
        label: label.trim(),
        accountNo: accountNo.trim(),
        bankName: bankName.trim(),
        isDefault: before.length === 0,
      })
      // The accounts are read before the sheet below is free again: it must show where the money
      // will go.
      await client.refetchQueries(payoutAccounts)
      return id
    },
    { failed: { title: '绑定失败', otherwise: '请稍后重试' }, onDone: onBound },
  )
  const channel = useAction(authorise, { done: (obstacle) => obstacle, failed: authFailure })
  const handleSave = (values: AccountValues) =>
    values.type === 'bank_card' ? card.run(values) : channel.run(values.type)
  return {
    form,
    isBusy: card.isBusy || channel.isBusy,
    submit: () => form.submit(handleSave, inDialog),
  }
}

/** Opens the channel's page, or tells why not. */
async function authorise(channel: PayoutChannel) {
  const page = prepareChannelPage()
  try {
    const { configured, missing } = (await readAuthConfig())[channel] ?? {}
    const link = configured && authorisationLink(await readAuthorizeUrl(channel))
    if (link) return await page.open(link)
    page.close()
    return configured ? { title: '授权失败', text: '请稍后重试' } : notConfigured(channel, missing)
  } catch (error) {
    page.close()
    throw error
  }
}

type Props = { binding: Binding; busy: boolean; onClose: () => void }

export function BindAccountSheet({ binding: { form, submit }, busy, onClose }: Props) {
  const { type } = form.values
  const isCard = type === 'bank_card'
  return (
    <FormSheet
      title="绑定提现账户"
      hasWork={form.hasWork}
      staysOnBackdrop
      submit={{
        label: isCard ? '确认绑定' : '去授权',
        busyLabel: '处理中…',
        busy,
        onPress: submit,
      }}
      onClose={onClose}
    >
      <AccountFields form={form}>
        {isCard ? null : (
          <PageNote>{`将跳转${PAYOUT_TYPES[type].label}官方授权页完成账号绑定，平台仅保存官方授权返回的 openid / user_id，无需手动填写账号。`}</PageNote>
        )}
      </AccountFields>
    </FormSheet>
  )
}
