import { useMutation } from '@tanstack/react-query'
import { type ReactNode, useState } from 'react'
import { View } from 'react-native'
import { apiErrorText } from '@/core/api/api'
import type { AppRole } from '@/core/logins/saved-logins'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { LOGIN_CONFIG } from '../login-config'
import { isComplete, PhoneCodeFields, type ProvenPhone } from './phone-code-fields'
import { type PhoneRequest, phoneStatus, savePhone } from './phone-requests'

type Props = {
  role: AppRole
  /** "bind" for an account without a number, "change" to move it to another one. */
  mode: 'bind' | 'change'
  bottomPadding?: number
}

const TEXTS = {
  bind: {
    title: '绑定手机号',
    note: '绑定手机号不影响现有登录方式。',
    done: (phone: string) => `绑定成功（${phone}），此后可用该手机号短信登录`,
  },
  change: {
    title: '更换手机号',
    note: '换绑成功后，请使用新手机号进行短信登录。',
    done: (phone: string) => `换绑成功（${phone}），请使用新手机号登录`,
  },
}

export function PhoneBindFlow({ role, mode, bottomPadding = 40 }: Props) {
  const router = useSafeRouter()
  const { data, isError } = useScreenQuery(phoneStatus)
  // An account whose state cannot be read may still bind a number.
  const bound = !isError && data?.bound ? data : null
  const save = useMutation({
    mutationFn: savePhone,
    onSuccess: (phone) => safeToast('success', TEXTS[mode].done(phone)),
    onError: (error) => safeToast('error', apiErrorText(error)),
  })
  const home = LOGIN_CONFIG[role].homePath
  const form = {
    busy: save.isPending,
    // Only while the screen is there: who has left it already is not sent back once more.
    onSubmit: (request: PhoneRequest) =>
      save.mutate(request, { onSuccess: () => router.backOr(home) }),
  }

  return (
    <Screen>
      <PageHeader title={TEXTS[mode].title} fallback={home} />
      <View className="gap-4 px-4 pt-2" style={{ paddingBottom: bottomPadding }}>
        {mode === 'change' ? (
          <>
            {bound ? (
              <Card className="flex-row items-center justify-between">
                <Text className="text-muted">当前绑定手机号</Text>
                <Text className="text-lead font-semibold">{bound.phoneMasked}</Text>
              </Card>
            ) : null}
            <ChangeForm {...form} />
          </>
        ) : bound ? (
          <Card className="gap-4">
            <Text>该账号已绑定手机号 {bound.phoneMasked}，如需更换请使用换绑流程。</Text>
            <Button label="去换绑" onPress={() => router.replace(`/${role}/change-phone`)} />
          </Card>
        ) : (
          <BindForm {...form} />
        )}
        <Text className="px-1 text-caption text-muted">
          验证码 5 分钟内有效，同一手机号 60 秒内仅可获取一次，每日每号最多 10 条。
          {TEXTS[mode].note}
        </Text>
      </View>
    </Screen>
  )
}

type FormProps = { busy: boolean; onSubmit: (request: PhoneRequest) => void }

const NOTHING: ProvenPhone = { phone: '', code: '' }

function BindForm({ busy, onSubmit }: FormProps) {
  const [main, setMain] = useState(NOTHING)
  return (
    <FormCard
      title="绑定后可用于短信验证码登录"
      text="绑定成功后，该手机号即可用于短信验证码登录与找回密码；每个手机号仅可绑定一个账号。"
    >
      <PhoneCodeFields
        scene="bind"
        label="手机号"
        placeholder="请输入要绑定的手机号"
        codePlaceholder="短信验证码"
        value={main}
        onChange={setMain}
      />
      <Button
        label="确认绑定"
        busy={busy}
        onPress={() => {
          if (isComplete(main)) onSubmit(main)
          else safeToast('error', '请填写正确的手机号和6位验证码')
        }}
      />
    </FormCard>
  )
}

function ChangeForm({ busy, onSubmit }: FormProps) {
  const [old, setOld] = useState(NOTHING)
  const [next, setNext] = useState(NOTHING)
  return (
    <FormCard
      title="验证旧手机号与新手机号"
      text="为确认是本人操作，需同时验证当前绑定的旧手机号与要更换的新手机号。"
    >
      <PhoneCodeFields
        scene="change_old"
        label="旧手机号"
        placeholder="旧手机号（当前绑定的手机号）"
        codePlaceholder="旧手机号验证码"
        value={old}
        onChange={setOld}
      />
      <View className="h-px bg-line" />
      <PhoneCodeFields
        scene="change_new"
        label="新手机号"
        placeholder="新手机号"
        codePlaceholder="新手机号验证码"
        value={next}
        onChange={setNext}
      />
      <Button
        label="确认换绑"
        busy={busy}
        onPress={() => {
          if (isComplete(old) && isComplete(next)) {
            onSubmit({
              oldPhone: old.phone,
              oldCode: old.code,
              newPhone: next.phone,
              newCode: next.code,
            })
          } else safeToast('error', '请填写完整的旧/新手机号与验证码')
        }}
      />
    </FormCard>
  )
}

function FormCard({ title, text, children }: { title: string; text: string; children: ReactNode }) {
  return (
    <Card className="gap-4">
      <View className="gap-1">
        <Text role="heading" className="text-lead font-bold">
          {title}
        </Text>
        <Text className="text-muted">{text}</Text>
      </View>
      {children}
    </Card>
  )
}
