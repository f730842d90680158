import { leavingNote } from '@/caregiver/leaving-note'
import { caregiverMe } from '@/caregiver/work/caregiver-me'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { SettingsRow, SettingsSection } from '@/core/ui/settings-rows'
import { useSignedIn } from '../use-signed-in'
import { AutoLocateRow, SettingsPage } from './settings-page'

export function CgSettingsScreen() {
  const router = useSafeRouter()
  const isSignedIn = useSignedIn('caregiver')
  const query = useScreenQuery({ ...caregiverMe(), enabled: isSignedIn })
  const me = isSignedIn ? query.data : undefined
  const verification = me?.id_verified
    ? { desc: '实名 · 活体核身 · 资质证书', rightText: '已认证' }
    : { desc: '实名认证后方可接单', badge: me && '待认证' }
  return (
    <SettingsPage
      of="caregiver"
      leavingNote={leavingNote}
      reads={{ query }}
      account={
        <SettingsSection title="工作账号">
          <SettingsRow
            icon="user-pen"
            label="个人资料"
            desc="头像 · 昵称 · 性别 · 地区 · 片区 · 上岗状态"
            onPress={() => router.push('/caregiver/profile-edit')}
          />
          <SettingsRow
            icon="shield-halved"
            label="账号安全"
            desc="手机号绑定 · 登录密码"
            onPress={() => router.push('/caregiver/security')}
          />
          <SettingsRow
            icon="id-card"
            label="接单认证"
            {...verification}
            onPress={() => router.push('/caregiver/qualifications')}
          />
          <SettingsRow
            icon="money-bill-transfer"
            label="提现账户"
            desc="收款账户与提现通道"
            onPress={() => router.push('/caregiver/payout')}
          />
        </SettingsSection>
      }
      general={
        <SettingsSection title="通用">
          <SettingsRow
            icon="bell"
            label="通知设置"
            desc="抢单提醒、派单通知开关"
            badge={me?.unreadCount ? String(me.unreadCount) : undefined}
            onPress={() => router.push('/caregiver/notifications')}
          />
          <AutoLocateRow of="caregiver" loginHint="登录后可使用自动定位服务" />
        </SettingsSection>
      }
    />
  )
}
