import { useMutation } from '@tanstack/react-query'
import { useState } from 'react'
import { View } from 'react-native'
import { api, messageOf } from '@/core/api/api'
import { isMobile } from '@/core/format/phone-number'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Field } from '@/core/ui/field'
import { Text } from '@/core/ui/text'
import { useEnvMode } from '@/session/use-env-mode'
import { CodeSendButton } from '../code-send-button'
import { assertLogin, type LoginAnswer } from '../login-answer'
import type { SmsSendAnswer } from '../sms/sms-request'
import { useSmsCode } from '../sms/use-sms-code'

const FAILED = '登录失败'
const ID_CARD = /^\d{17}[\dX]$/i

/** Logs the phone in as a console account. */
export function SmsLoginForm({ logIn }: { logIn: (answer: LoginAnswer) => Promise<void> }) {
  const envMode = useEnvMode()
  const [phone, setPhone] = useState('')
  const [code, setCode] = useState('')
  const [name, setName] = useState('')
  const [idCardNo, setIdCardNo] = useState('')
  /** Of the last code that was sent. */
  const [sent, setSent] = useState<SmsSendAnswer | null>(null)
  const needsCard = Boolean(sent?.needCard || sent?.needOnboard)

  const sms = useSmsCode(
    { path: '/api/v1/auth/admin-sms-send' },
    {
      onSent(answer) {
        setSent(answer)
        const isShown = envMode !== 'prod' && answer.devCode
        safeToast('success', '验证码已发送', isShown ? `测试环境验证码：${isShown}` : undefined)
      },
    },
  )

  const submit = useMutation({
    async mutationFn(body: Record<'phone' | 'code' | 'name' | 'idCardNo', string>) {
      const answer = await api('/api/v1/auth/admin-sms-login', { method: 'POST', body })
      assertLogin(answer, FAILED)
      const saved = logIn(answer)
      // Before the computer's login goes on: what that reports must not be covered by this.
      safeToast('success', '身份核验通过，正在登录电脑端，请看电脑屏幕')
      await saved
    },
    onError: (error) => safeToast('error', messageOf(error, FAILED)),
  })

  function check() {
    const card = needsCard
      ? { name: name.trim(), idCardNo: idCardNo.trim() }
      : { name: '', idCardNo: '' }
    if (!isMobile(phone) || !code) return safeToast('error', '请输入绑定手机号和验证码')
    if (needsCard && !(card.name && ID_CARD.test(card.idCardNo))) {
      return safeToast('error', '请填写姓名和18位身份证号完成身份核验')
    }
    submit.mutate({ phone, code, ...card })
  }

  return (
    <View className="gap-4">
      <Text className="text-muted">请先登录管理账号，验证身份后确认电脑端登录</Text>
      <Field
        label="手机号"
        placeholder="管理员绑定手机号"
        value={phone}
        onChangeText={setPhone}
        digits
        maxLength={11}
        inputMode="tel"
      />
      <Field
        label="短信验证码"
        placeholder="验证码"
        value={code}
        onChangeText={setCode}
        digits
        maxLength={6}
        suffix={
          <CodeSendButton
            countdown={sms.seconds}
            sending={sms.sending}
            label={sent ? '重新发送' : undefined}
            onPress={() => sms.ask(phone)}
          />
        }
      />
      {envMode === 'test' && sent?.devCode ? (
        <Text className="text-caption text-info">测试环境验证码：{sent.devCode}</Text>
      ) : null}
      {needsCard ? (
        <>
          <Field
            label="姓名"
            placeholder="姓名（与建档信息一致）"
            value={name}
            onChangeText={setName}
          />
          <Field
            label="身份证号"
            placeholder="身份证号（18位）"
            value={idCardNo}
            onChangeText={setIdCardNo}
            autoCapitalize="characters"
            maxLength={18}
          />
        </>
      ) : null}
      <Button label="登录并确认身份" busy={submit.isPending} onPress={check} />
      {sms.captcha}
    </View>
  )
}
