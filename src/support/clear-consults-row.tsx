import { useAction } from '@/core/query/use-action'
import { SettingsRow } from '@/core/ui/settings-rows'
import { clearSupportConversations } from './clear-consults'

/** Of "客服与帮助" in both apps. */
export function ClearConsultsRow() {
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
    <SettingsRow
      icon="trash-can"
      label="清除咨询记录"
      desc="清空智能客服的全部历史咨询记录"
      onPress={() => void clear.run()}
    />
  )
}
