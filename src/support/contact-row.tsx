import type { AppRole } from '@/core/logins/saved-logins'
import { useSafeRouter } from '@/core/router/safe-router'
import { SettingsRow } from '@/core/ui/settings-rows'

/**
 * Leads to customer service: the first row of "客服与帮助", in the menus and the settings of both apps.
 */
export function ContactRow({ of }: { of: AppRole }) {
  const router = useSafeRouter()
  return (
    <SettingsRow
      first
      icon="headset"
      label="联系客服"
      desc="智能客服在线答疑 · 转人工 · 工单"
      onPress={() => router.push(`/${of}/chat`, { convScene: 'support' })}
    />
  )
}
