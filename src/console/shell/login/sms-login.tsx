import { useState } from 'react'
import { useSmsCode } from '@/auth/sms/use-sms-code'
import { Button, Input } from '@/console/kit'
import { failureText } from '@/core/api/api'
import { inToast, useForm } from '@/core/form/use-form'
import { isMobile } from '@/core/format/phone-number'
import { safeToast } from '@/core/toast/toast'
import { useEnvMode } from '@/session/use-env-mode'
import {
  CODE_FIELD,
  CompletionFields,
  completionError,
  completionHint,
  isCode,
  NO_CODE,
} from './completion'
import { type Completion, logInBySms } from './login-requests'
import { PasswordForm, type PasswordLogin } from './password-login'
import { type Finish, useLogin } from './use-login'

const NOTHING = { phone: '', ...NO_CODE }

export function SmsLogin({ finish, password }: { finish: Finish; password: PasswordLogin }) {
  const isProduction = useEnvMode() === 'prod'
  /** What the backend has asked for when the last code was sent. */
  const [asked, setAsked] = useState<Completion>({})
  const [emergency, setEmergency] = useState<'folded' | 'unfolded'>()
  const form = useForm(NOTHING, (values) => ({
    phone:
      isMobile(values.phone.trim()) && isCode(values.code)
        ? undefined
        : '请输入正确手机号和6位验证码',
    name: completionError(asked, values),
  }))
  const login = useLogin(logInBySms, finish)
  const submit = () => form.submit(login.run, inToast)

  const sms = useSmsCode(
    { path: '/api/v1/auth/admin-sms-send' },
    {
      onSent(answer) {
        setAsked(answer)
        const code = isProduction ? undefined : answer.devCode
        if (code) form.set({ code })
        const notes = [code && `测试验证码：${code}`, completionHint(answer)].filter(Boolean)
        safeToast('success', '验证码已发送', notes.join('；') || undefined)
      },
      onFailed: () => setEmergency((shown) => shown ?? 'folded'),
      errorText: (error) => failureText(error, '发送失败'),
    },
  )
  const waiting = sms.counting ? `${sms.seconds}s后重发` : '获取验证码'

  return (
    <>
      <Input
        large
        label="手机号"
        icon="mobile-screen-button"
        placeholder="请输入11位手机号"
        inputMode="tel"
        maxLength={11}
        bare
        {...form.text('phone')}
      />
      <Input
        large
        {...CODE_FIELD}
        {...form.text('code')}
        ref={sms.codeField}
        onSubmitEditing={submit}
        suffix={
          <Button
            kind="text"
            label={sms.sending ? '发送中...' : waiting}
            disabled={sms.sending || sms.counting}
            onPress={() => sms.ask(form.values.phone)}
          />
        }
      />
      <CompletionFields
        asked={asked}
        name={form.text('name')}
        idCardNo={form.text('idCardNo')}
        onSubmit={submit}
      />
      <Button large kind="primary" label="登录后台" busy={login.isBusy} onPress={submit} />
      {emergency ? (
        <Button
          kind="text"
          label={emergency === 'folded' ? '短信通道不可用？使用应急密码登录' : '收起应急密码登录'}
          onPress={() => setEmergency(emergency === 'folded' ? 'unfolded' : 'folded')}
        />
      ) : null}
      {emergency === 'unfolded' ? <PasswordForm emergency login={password} /> : null}
      {sms.captcha}
    </>
  )
}
