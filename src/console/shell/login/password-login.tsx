import { Button, Input } from '@/console/kit'
import { inToast, useForm } from '@/core/form/use-form'
import { logInByPassword } from './login-requests'
import { type Finish, useLogin } from './use-login'

const NOTHING = { username: '', password: '' }

/** Holds one account and password, for the password's own tab and for both emergencies. */
export function usePasswordLogin(finish: Finish) {
  const form = useForm(NOTHING, ({ username, password }) => ({
    username: username.trim() && password.trim() ? undefined : '请输入账号和密码',
  }))
  const { run, isBusy } = useLogin(logInByPassword, finish)
  return { form, isBusy, submit: () => form.submit(run, inToast) }
}

export type PasswordLogin = ReturnType<typeof usePasswordLogin>

export function PasswordForm({ login, emergency }: { login: PasswordLogin; emergency?: boolean }) {
  const { form, isBusy, submit } = login
  return (
    <>
      <Input
        large
        label="账号"
        icon="user"
        placeholder={emergency ? '账号' : '请输入账号'}
        autoComplete="username"
        autoCapitalize="none"
        {...form.text('username')}
        onSubmitEditing={submit}
      />
      <Input
        large
        label="密码"
        icon="lock"
        placeholder={emergency ? '密码' : '请输入密码'}
        autoComplete="current-password"
        secureTextEntry
        {...form.text('password')}
        onSubmitEditing={submit}
      />
      <Button
        large
        kind={emergency ? 'warning' : 'primary'}
        label={emergency ? '应急密码登录' : '登录后台'}
        busy={isBusy}
        onPress={submit}
      />
    </>
  )
}
