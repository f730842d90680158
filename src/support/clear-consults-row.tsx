import { useAction } from '@/core/query/use-action'
import { SettingsRow } from '@/core/ui/settings-rows'
import { CLEARING, clearSupportConversations } from './clear-consults'

/** Deletes the user's own consultations, from "客服与帮助" in both apps. */
export function ClearConsultsRow() {
  const clear = useAction(clearSupportConversations, CLEARING)
  return (
    <SettingsRow
      icon="trash-can"
      label="清除咨询记录"
      desc="清空智能客服的全部历史咨询记录"
      onPress={() => void clear.run()}
    />
  )
}
