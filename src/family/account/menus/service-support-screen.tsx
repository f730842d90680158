import { useSafeRouter } from '@/core/router/safe-router'
import { SettingsRow } from '@/core/ui/settings-rows'
import { AccountMenu } from '@/session/account-menu'
import { ClearConsultsRow } from '@/support/clear-consults-row'
import { ContactRow } from '@/support/contact-row'

export function FamilyServiceSupportScreen() {
  const router = useSafeRouter()
  return (
    <AccountMenu
      title="客服与帮助"
      guest={{
        icon: 'headset',
        title: '登录后联系客服',
        desc: '登录后可在线咨询、提交投诉与查看帮助',
      }}
    >
      <ContactRow of="family" />
      <ClearConsultsRow />
      <SettingsRow
        icon="triangle-exclamation"
        label="投诉与建议"
        desc="选择订单提交投诉，可查进度"
        onPress={() => router.push('/family/support')}
      />
      <SettingsRow
        icon="circle-question"
        label="帮助中心"
        desc="常见问题解答"
        onPress={() => router.push('/family/help')}
      />
    </AccountMenu>
  )
}
