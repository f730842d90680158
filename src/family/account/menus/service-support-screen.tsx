import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { SettingsRow } from '@/core/ui/settings-rows'
import { AccountMenu } from '@/session/account-menu'
import { clearSupportConversations } from './support-requests'

export function FamilyServiceSupportScreen() {
  const router = useSafeRouter()
  const clear = useAction(clearSupportConversations, {
    confirm: {
      title: '清空我的咨询记录？',
      text: '清空后所有咨询历史将被永久删除且无法恢复。',
      yes: '确认清空',
      danger: true,
    },
    done: '咨询记录已清空',
    failed: () => '清空失败，请稍后重试',
  })
  return (
    <AccountMenu
      title="客服与帮助"
      guest={{
        icon: 'headset',
        title: '登录后联系客服',
        desc: '登录后可在线咨询、提交投诉与查看帮助',
      }}
    >
      <SettingsRow
        icon="headset"
        label="联系客服"
        desc="智能客服在线答疑 · 转人工 · 工单"
        onPress={() => router.push('/family/chat', { convScene: 'support' })}
      />
      <SettingsRow
        icon="trash-can"
        label="清除咨询记录"
        desc="清空智能客服的全部历史咨询记录"
        onPress={() => void clear.run()}
      />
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
