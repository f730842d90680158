import { View } from 'react-native'
import { Button, Inline, Input, Line, Loaded, Section } from '@/console/kit'
import { inToast, useForm } from '@/core/form/use-form'
import { maskPhone } from '@/core/format/phone-number'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { StatusEntry } from '@/core/status/status'
import { StatusPill } from '@/core/ui/status-pill'
import { PHONE } from '../admin-account'
import { bindHqPhone, hqProfile, sendHqCode } from './headquarters-requests'

const badgeOf = (phone?: string | null): StatusEntry =>
  phone
    ? { text: `已绑定 ${maskPhone(phone)}`, tone: 'success' }
    : { text: '未绑定手机号', tone: 'warning' }

/** The phone of the account that is logged in. */
export function HqPhone() {
  const profile = useScreenQuery(hqProfile)
  const form = useForm({ phone: '', code: '' }, ({ code }) => ({
    code: code.trim() ? undefined : '请输入短信验证码',
  }))
  const sms = useAction(sendHqCode, {
    done: '验证码已发送',
    failed: { otherwise: '发送失败' },
    reload: false,
  })
  const bind = useAction(bindHqPhone, {
    done: '总部真实手机号绑定成功',
    failed: { otherwise: '绑定失败' },
    onDone: () => form.set({ code: '' }),
  })
  const submit = () => form.submit(bind.run, inToast)
  function sendCode() {
    const phone = form.values.phone.trim()
    if (PHONE.test(phone)) void sms.run(phone)
    else inToast('请输入真实有效的11位手机号')
  }

  return (
    <Section
      title="总部账号安全"
      beside={profile.data && <StatusPill status={badgeOf(profile.data.phone)} />}
    >
      <Line quiet>总部账号注册需绑定真实手机号，收到运营商短信验证码即可绑定成功</Line>
      <Loaded query={profile} loading={<View className="h-8" />}>
        {() => (
          <Inline>
            <View className="w-56">
              <Input
                label="总部手机号"
                placeholder="总部真实手机号（11位）"
                inputMode="numeric"
                maxLength={11}
                bare
                {...form.text('phone')}
              />
            </View>
            <Button label="获取验证码" onPress={sendCode} />
            <View className="w-32">
              <Input
                label="短信验证码"
                placeholder="6位验证码"
                inputMode="numeric"
                autoComplete="off"
                maxLength={6}
                bare
                onSubmitEditing={submit}
                {...form.text('code')}
              />
            </View>
            <Button label="绑定" busy={bind.isBusy} onPress={submit} />
          </Inline>
        )}
      </Loaded>
    </Section>
  )
}
