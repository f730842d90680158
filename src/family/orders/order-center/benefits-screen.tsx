import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { SettingsRow } from '@/core/ui/settings-rows'
import { familyMe } from '@/family/account/profile/profile-requests'
import { AccountMenu } from '@/session/account-menu'
import { useAuth } from '@/session/auth-context'

export function FamilyBenefitsScreen() {
  const { token, role } = useAuth()
  const { data, isError } = useScreenQuery({
    ...familyMe,
    enabled: Boolean(token) && role === 'family',
  })
  const router = useSafeRouter()
  return (
    <AccountMenu
      title="我的权益"
      guest={{
        icon: 'ticket',
        title: '登录后查看我的权益',
        desc: '登录后可查看优惠券、会员订阅与视频课堂',
      }}
    >
      <SettingsRow
        icon="ticket"
        label="优惠券"
        rightText={data ? `${data.couponCount ?? 0} 张可用` : isError ? undefined : '加载中…'}
        onPress={() => router.push('/family/coupons')}
      />
      <SettingsRow
        icon="crown"
        label="我的订阅"
        desc="视频会员 · 到期日查看与续费"
        onPress={() => router.push('/family/subscription')}
      />
      <SettingsRow
        icon="photo-film"
        label="视频课堂"
        desc="护理康复课程 · 免费与付费"
        onPress={() => router.push('/family/video-list')}
      />
    </AccountMenu>
  )
}
