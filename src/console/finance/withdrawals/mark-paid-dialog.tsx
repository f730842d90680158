import { useState } from 'react'
import { Field, FormDialog, Line, Notice, PictureField } from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'
import { fmtYuan } from '@/core/format/format'
import { useAction } from '@/core/query/use-action'
import { useBlockIfReadonly } from '../use-block-if-readonly'
import { markPaid } from './withdrawal-requests'
import type { Withdrawal } from './withdrawal-types'

const NO_PROOF = { number: '', picture: '' }

const proofErrors = ({ number, picture }: typeof NO_PROOF) =>
  number.trim() || picture
    ? {}
    : { number: '请填写打款凭证：外部转账订单号或上传转账截图，至少一项' }

type Props = { withdrawal: Withdrawal; onClose: () => void }

export function MarkPaidDialog({ withdrawal: { id, caregiver_name, amount }, onClose }: Props) {
  const blockIfReadonly = useBlockIfReadonly()
  const form = useForm(NO_PROOF, proofErrors)
  const [isUploading, setUploading] = useState(false)
  const pay = useAction((proof: typeof NO_PROOF) => markPaid(id, proof), {
    done: {
      title: '操作成功',
      text: '已标记打款，留痕已存档（操作人/时间/凭证），护理端将展示「已到账」',
    },
    failed: '操作失败',
    onDone: onClose,
  })
  return (
    <FormDialog
      title="标记已打款"
      form={form}
      onClose={onClose}
      submit={{
        label: '确认已打款',
        busy: pay.isBusy,
        // A payout is closed for good: its picture cannot be added afterwards.
        disabled: isUploading,
        onPress: () => blockIfReadonly() || form.submit(pay.run, inDialog),
      }}
    >
      <Line strong>{`提现单 #${id} · ${caregiver_name ?? ''} · ${fmtYuan(amount)}`}</Line>
      <Notice>
        需填写打款凭证（外部流水号或转账截图，至少一项），提交后护理端展示「已到账」，操作留痕供对账
      </Notice>
      <Field
        label="外部流水号（与截图二选一）"
        placeholder="渠道/银行转账单号（如 2024061812345678）"
        autoCapitalize="none"
        autoCorrect={false}
        autoFocus
        {...form.text('number')}
      />
      <PictureField
        label="打款凭证（截图/回单，与流水号二选一）"
        addLabel="点击上传转账截图 / 银行回单"
        width={320}
        height={160}
        disabled={pay.isBusy}
        onBusy={setUploading}
        {...form.choice('picture')}
      />
    </FormDialog>
  )
}
