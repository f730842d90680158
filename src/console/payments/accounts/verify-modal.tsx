import { useRef, useState } from 'react'
import { Keyboard, View } from 'react-native'
import { type Action, Button, Dialog, Inline, Line, SubmitContext } from '@/console/kit'
import { failureText } from '@/core/api/api'
import { useSafeClose } from '@/core/form/unsaved-input'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { StepBar } from '@/core/ui/step-bar'
import { palette } from '@/core/ui/theme'
import { SignaturePad } from '@/device/signature/lazy-signature-pad'
import type { SignatureHandle } from '@/device/signature/signature-frame'
import { AccountFields, AccountReview } from './account-fields'
import { sendSignedChange } from './account-requests'
import { CodeField, useChangeCode } from './change-code'
import {
  accountErrors,
  type Change,
  changeBody,
  confirmationText,
  formOfAccount,
  hasForm,
  leadsToFirstStep,
  PAD_HEIGHT,
  signatureDocument,
} from './change-rules'

const TITLES = {
  create: '添加收款账户',
  edit: '编辑收款账户',
  disable: '停用收款账户',
  enable: '启用收款账户',
}
const STEPS = ['短信验证码', '账户信息核验', '电子签字存证']

type Props = { change: Change; operatorPhone: string; onClose: () => void }

/** Every change of an account: an SMS code, what is to change, and a signature under it. */
export function VerifyModal({ change, operatorPhone, onClose }: Props) {
  const [step, setStep] = useState(1)
  const [isUploading, setUploading] = useState(false)
  const code = useChangeCode(operatorPhone)
  const form = useForm(formOfAccount(change.account), hasForm(change) ? accountErrors : undefined)
  const pad = useRef<SignatureHandle>(null)
  const send = useAction(
    (signature: string) =>
      sendSignedChange(
        change,
        { ...changeBody(change, form.values), smsCode: code.text },
        signature,
      ),
    {
      failed(error) {
        const text = failureText(error, '请稍后重试')
        if (leadsToFirstStep(text)) setStep(1)
        return { title: '操作失败', text }
      },
      onDone: onClose,
    },
  )
  const isBusy = send.isBusy || isUploading
  const close = useSafeClose(form.isChanged, onClose, send.isBusy)

  function goOn() {
    if (isBusy) return
    if (step === 1) return code.submit(() => setStep(2))
    if (step === 2) return form.submit(() => setStep(3), inDialog)
    const signature = pad.current && signatureDocument(pad.current.handwriting())
    if (signature) void send.run(signature)
    else inDialog('请先亲笔签名')
  }
  const onward: Omit<Action, 'onPress'> =
    step < 3
      ? { label: '下一步', disabled: isBusy }
      : { label: '确认提交', busyLabel: '提交中…', busy: isBusy }

  return (
    <Dialog
      size="medium"
      title={`${TITLES[change.mode]} · 安全确认`}
      actions={[
        step > 1 && { label: '上一步', disabled: isBusy, onPress: () => setStep(step - 1) },
        { ...onward, kind: 'primary', onPress: goOn },
      ]}
      onClose={close}
      onBackdrop={Keyboard.dismiss}
    >
      <Line tone="muted">
        第 {step} / 3 步 · {STEPS[step - 1]}
      </Line>
      <StepBar steps={STEPS} current={step} />
      <SubmitContext value={goOn}>
        {step === 1 && (
          <>
            <Line>
              将向当前操作人绑定手机号 {operatorPhone || '（未绑定）'}{' '}
              发送验证码，用于本次账户安全操作。
            </Line>
            <CodeField code={code} />
          </>
        )}
        {step === 2 &&
          (change.mode === 'create' || change.mode === 'edit' ? (
            <AccountFields form={form} isNew={!change.account} onUploading={setUploading} />
          ) : (
            <AccountReview account={change.account} />
          ))}
      </SubmitContext>
      {step === 3 && (
        <>
          <View className="gap-1 rounded-md bg-muted-soft p-3">
            <Line strong>《收款账户确认书》</Line>
            {/* The text scrolls by itself in a low window, or the pad would lie out of sight. */}
            <View
              tabIndex={0}
              className="min-h-24 web:max-h-[calc(100vh-624px)] web:overflow-y-auto"
            >
              <Line quiet tone="ink">
                {confirmationText(change, form.values)}
              </Line>
            </View>
          </View>
          <View className="gap-1">
            <Inline apart>
              <Line strong>请操作人亲笔签名</Line>
              <Button kind="text" label="清除重签" onPress={() => pad.current?.clear()} />
            </Inline>
            <SignaturePad ref={pad} height={PAD_HEIGHT} color={palette.documentInk} linesOnly />
          </View>
        </>
      )}
    </Dialog>
  )
}
