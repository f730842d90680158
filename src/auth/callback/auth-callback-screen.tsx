import { useEffect, useEffectEvent, useState } from 'react'
import { View } from 'react-native'
import { failureText, NoAnswer } from '@/core/api/api'
import { confirmAsync } from '@/core/dialogs/dialog-bus'
import { maskPhone } from '@/core/format/phone-number'
import { type AuthRecord, readAuthByRole } from '@/core/logins/saved-logins'
import { asFlag, asText } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Screen } from '@/core/ui/screen'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { reportAuthLocation } from '@/device/location/location-api'
import { useAuth } from '@/session/auth-context'
import { loginPageOf } from '@/session/use-auth-gate'
import { LOGIN_CONFIG } from '../login-config'
import { checkLogin, isSameAccount, readProfile } from './check-login'

const PARAMS = {
  token: asText,
  role: asText,
  profile: readProfile,
  error: asText,
  isNewUser: asFlag,
}

/** Where an authorisation in the browser comes back to the app, with a login or an error. */
export function AuthCallbackScreen() {
  const params = useSafeSearchParams(PARAMS)
  const role = params.role === 'caregiver' ? 'caregiver' : 'family'
  const router = useSafeRouter()
  const { login } = useAuth()
  const [problem, setProblem] = useState('')

  /** `isCurrent` turns false when the screen goes away or another link takes its place. */
  const finish = useEffectEvent(async (link: typeof params, isCurrent: () => boolean) => {
    const { token, error: refusal } = link
    if (refusal) return setProblem(refusal)
    if (!token || !link.role) return setProblem('回调参数缺失，请重新发起登录')
    setProblem('')
    const home = LOGIN_CONFIG[role].homePath
    try {
      const fresh = await checkLogin(token, role, link.profile)
      const saved = await readAuthByRole(role)
      if (!isCurrent()) return
      if (!saved?.token || !isSameAccount(saved, fresh)) {
        // This also remains to be seen when another dialog takes the place of the question.
        setProblem('需要您确认后才能登录')
        const agreed = await (saved?.token ? askToReplace(saved, fresh) : askToLogIn(fresh))
        if (!isCurrent()) return
        if (!agreed) return router.replace(home)
        setProblem('')
      }
      await login(fresh.token, role, fresh.profile)
      if (!isCurrent()) return
      void reportAuthLocation(link.isNewUser ? 'register' : 'login')
      router.replace(home)
      safeToast('success', role === 'caregiver' ? '登录成功，欢迎回来' : '登录成功')
    } catch (error) {
      if (!isCurrent()) return
      setProblem(error instanceof NoAnswer ? error.message : failureText(error, '登录态写入失败'))
    }
  })
  useEffect(() => {
    let isCurrent = true
    finish(params, () => isCurrent)
    return () => {
      isCurrent = false
    }
  }, [params])

  if (!problem) {
    return (
      <Screen>
        <View role="status" className="flex-1 items-center justify-center gap-4 px-8 pb-24">
          <Spinner size={36} />
          <Text className="text-muted">正在完成登录…</Text>
        </View>
      </Screen>
    )
  }
  return (
    <Screen>
      <View className="flex-1 items-center justify-center gap-3 px-8 pb-24">
        <Icon name="circle-exclamation" tone="warning" size={48} />
        <Text role="heading" aria-level={1} className="mt-2 text-title font-bold">
          授权登录未成功
        </Text>
        <Text role="alert" className="text-center text-muted">
          {problem}
        </Text>
        <View className="mt-4 w-56">
          <Button label="返回重新登录" onPress={() => router.replace(loginPageOf(role))} />
        </View>
      </View>
    </Screen>
  )
}

// Anybody can send a link: it must not put a stranger's account in the place of the user's own, nor
// take what a guest types from then on into it.

const askToLogIn = (fresh: AuthRecord) =>
  confirmAsync(
    '确认登录？',
    `这个链接将登录${nameOf(fresh)}。不是您本人发起的，请取消。`,
    '登录',
    '取消',
  )

function askToReplace(saved: AuthRecord, fresh: AuthRecord) {
  return confirmAsync(
    '更换登录账号？',
    `这台设备已登录${nameOf(saved)}，继续将更换为${nameOf(fresh)}。不是您本人发起的，请取消。`,
    '更换账号',
    '取消',
  )
}

function nameOf({ profile }: AuthRecord) {
  const name = profile?.nickname || profile?.realName || profile?.name || maskPhone(profile?.phone)
  return name ? `「${name}」` : '另一个账号'
}
