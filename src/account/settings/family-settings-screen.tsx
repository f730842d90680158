import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { SettingsRow, SettingsSection } from '@/core/ui/settings-rows'
import { type FamilyMe, familyMe } from '@/family/account/profile/profile-requests'
import { deliveryLine } from '../account-requests'
import { useSignedIn } from '../use-signed-in'
import { AutoLocateRow, SettingsPage } from './settings-page'

function verificationOf(me: FamilyMe | undefined, hasFailed: boolean) {
  if (!me) return { desc: hasFailed ? undefined : '认证信息加载中…' }
  return me.id_verified
    ? { desc: '已完成实名认证', rightText: '已认证' }
    : { desc: '认证后优先派单、享服务保障', badge: '未认证' }
}

const tellOfLocating = (isOn: boolean) =>
  safeToast(
    'info',
    isOn ? '已开启自动定位：按定位推荐本城市服务' : '已关闭自动定位：仅按服务地址提供服务',
  )

export function FamilySettingsScreen() {
  const router = useSafeRouter()
  const isSignedIn = useSignedIn('family')
  const me = useScreenQuery({ ...familyMe, enabled: isSignedIn })
  const delivery = useScreenQuery({ ...deliveryLine, enabled: isSignedIn })
  return (
    <SettingsPage
      of="family"
      reads={{ me, delivery }}
      account={
        <SettingsSection title="账号与安全">
          <SettingsRow
            icon="user-pen"
            label="个人资料"
            desc="头像 · 昵称 · 性别 · 地区"
            onPress={() => router.push('/family/profile-edit')}
          />
          <SettingsRow
            icon="shield-halved"
            label="账号安全"
            desc="手机号绑定 · 登录密码"
            onPress={() => router.push('/family/security')}
          />
          <SettingsRow
            icon="id-card"
            label="实名认证"
            {...verificationOf(isSignedIn ? me.data : undefined, isSignedIn && me.isError)}
            onPress={() => router.push('/family/verify')}
          />
        </SettingsSection>
      }
      general={
        <SettingsSection title="通用">
          <SettingsRow
            icon="bell"
            label="通知设置"
            desc="站内消息与公告"
            onPress={() => router.push('/family/notifications')}
          />
          <SettingsRow
            icon="location-dot"
            label="收货地址"
            desc={isSignedIn ? delivery.data : '未设置'}
            onPress={() => router.push('/family/mall-addresses')}
          />
          <AutoLocateRow of="family" loginHint="登录后可使用定位服务" onSwitched={tellOfLocating} />
        </SettingsSection>
      }
    />
  )
}
