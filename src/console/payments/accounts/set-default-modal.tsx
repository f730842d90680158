import { FormDialog, Line } from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { setDefaultAccount } from './account-requests'
import { CodeField, useChangeCode } from './change-code'
import type { PaymentAccount } from './payment-account'

type Props = { account: PaymentAccount; operatorPhone: string; onClose: () => void }

export function SetDefaultModal({ account, operatorPhone, onClose }: Props) {
  const code = useChangeCode(operatorPhone)
  const change = useAction(() => setDefaultAccount(account.id, code.text), {
    failed: { title: '切换失败', otherwise: '请稍后重试' },
    onDone: onClose,
  })
  return (
    <FormDialog
      title="切换默认收款账户"
      form={{ hasWork: false }}
      submit={{
        label: '确认切换',
        busyLabel: '确认中…',
        busy: change.isBusy,
        onPress: () => code.submit(change.run),
      }}
      onClose={onClose}
    >
      <Line>将「{account.label}」设为默认收款账户。默认收款方向变更需短信验证码确认。</Line>
      <CodeField code={code} />
    </FormDialog>
  )
}
