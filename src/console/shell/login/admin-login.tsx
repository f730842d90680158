import { useEffect, useState } from 'react'
import { View } from 'react-native'
import type { LoginAnswer } from '@/auth/login-answer'
import { Button, Control, Notice } from '@/console/kit'
import { type Path, stripInspectOnNextNavigation, useSafeRouter } from '@/core/router/safe-router'
import { nameTab } from '@/core/shell/name-tab'
import { safeToast } from '@/core/toast/toast'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import { useKnownEnvMode } from '@/session/use-env-mode'
import { consoleHome } from '../console-routes'
import { isSuperAdmin } from '../roles'
import { stayIn } from '../scope/window-city'
import { EntranceCard } from './entrance-card'
import { PasswordForm, usePasswordLogin } from './password-login'
import { QrLogin } from './qr-login'
import { SmsLogin } from './sms-login'

const TABS = [
  { key: 'sms', label: '手机验证码登录', icon: 'mobile-screen-button' },
  { key: 'qr', label: '微信扫码登录', icon: 'qrcode' },
  { key: 'password', label: '账号密码登录', icon: 'key' },
] as const

type Props = {
  title: string
  subtitle: string
  /** Where the login leads. Without it, each account goes to the home of its own console. */
  redirectTo?: Path
  /** A hint at the test accounts, which production does not show. */
  accountHint?: string
  /** The roles that may log in. Super admins may in any case. */
  allowedAdminRoles?: string[]
  roleDeniedText?: string
  footerLink?: { text: string; href: Path }
  notice?: string
  /** Set for a console that is also used on phones, by those who are on their way. */
  fitsPhones?: boolean
  /** Leads back to the account that is at work behind the login. */
  onCancel?: () => void
}

/** The login of every console. */
export function AdminLogin(props: Props) {
  const {
    title,
    subtitle,
    redirectTo,
    accountHint,
    allowedAdminRoles,
    footerLink,
    notice,
    onCancel,
  } = props
  const { login } = useAuth()
  const router = useSafeRouter()
  const envMode = useKnownEnvMode()
  const [tab, setTab] = useState<(typeof TABS)[number]['key']>('sms')
  useEffect(() => nameTab(`登录${title}`), [title])

  async function enter({ token, profile }: LoginAnswer, target: Path = consoleHome(profile)) {
    // The last login may have ended in a city, weeks ago.
    stayIn(profile?.id, {})
    await login(token, 'admin', profile)
    stripInspectOnNextNavigation()
    router.replace(target)
  }

  async function finish(answer: LoginAnswer) {
    const isAllowed = allowedAdminRoles?.includes(answer.profile?.adminRole ?? '') ?? true
    if (isAllowed || isSuperAdmin(answer.profile)) await enter(answer, redirectTo)
    else safeToast('error', '无权进入该后台', props.roleDeniedText)
  }
  const password = usePasswordLogin(finish)

  return (
    <EntranceCard
      title={title}
      subtitle={subtitle}
      width={460}
      footer={
        props.fitsPhones ? null : (
          <View className="flex-row items-center gap-2 pt-4">
            <Icon name="desktop" tone="muted" size={13} />
            <Text className="shrink text-small text-muted">
              管理后台仅限电脑端使用，请在电脑浏览器中操作
            </Text>
          </View>
        )
      }
    >
      {notice ? (
        <Notice tone="warning" icon="clock-rotate-left">
          {notice}
        </Notice>
      ) : null}
      <View role="tablist" className="flex-row justify-between border-b border-line">
        {TABS.map(({ key, label, icon }) => (
          <Control
            key={key}
            role="tab"
            aria-selected={tab === key}
            onPress={() => setTab(key)}
            className={`-mb-px min-h-10 shrink flex-row items-center gap-1.5 border-b-2 px-1 ${
              tab === key ? 'border-brand' : 'border-transparent hover:border-edge'
            }`}
          >
            <View className="hidden sm:flex">
              <Icon name={icon} tone={tab === key ? 'brand' : 'muted'} size={13} />
            </View>
            <Text
              className={`shrink text-center text-caption font-medium ${tab === key ? 'text-brand' : 'text-muted'}`}
            >
              {label}
            </Text>
          </Control>
        ))}
      </View>
      {/* The SMS login stays mounted, to keep its code and its countdown while another tab is
          looked at. */}
      <View className="gap-3" style={tab !== 'sms' && { display: 'none' }}>
        <SmsLogin finish={finish} password={password} />
        {accountHint && envMode && envMode !== 'prod' ? (
          <Text className="text-center text-small text-muted">{accountHint}</Text>
        ) : null}
        {footerLink ? (
          <Button
            kind="text"
            label={footerLink.text}
            onPress={() => router.push(footerLink.href)}
          />
        ) : null}
      </View>
      {tab === 'sms' ? null : (
        <View className="gap-3">
          {tab === 'qr' ? (
            <QrLogin
              finish={finish}
              onConfirmed={enter}
              password={password}
              onBackToSms={() => setTab('sms')}
            />
          ) : (
            <PasswordForm login={password} />
          )}
        </View>
      )}
      <Text className="text-center text-small text-muted">
        支持同时登录多个账号，可在右上角切换
      </Text>
      {onCancel ? <Button icon="arrow-left" label="返回当前账号" onPress={onCancel} /> : null}
    </EntranceCard>
  )
}
