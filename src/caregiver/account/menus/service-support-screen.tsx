import { useSafeRouter } from '@/core/router/safe-router'
import { SettingsRow } from '@/core/ui/settings-rows'
import { AccountMenu } from '@/session/account-menu'
import { ClearConsultsRow } from '@/support/clear-consults-row'
import { ContactRow } from '@/support/contact-row'

export function CgServiceSupportScreen() {
  const router = useSafeRouter()
  return (
    <AccountMenu
      of="caregiver"
      title="客服与帮助"
      guest={{
        icon: 'headset',
        title: '登录后联系客服',
        desc: '登录后可在线咨询、查看服务指南与保险信息',
      }}
    >
      <ContactRow of="caregiver" />
      <SettingsRow
        icon="message"
        label="我的工单"
        desc="查看客服回复，补充说明"
        onPress={() => router.push('/caregiver/support', { list: 1 })}
      />
      <ClearConsultsRow />
      <SettingsRow
        icon="book-open"
        label="服务指南"
        desc="服务规范、必修课程与学习"
        onPress={() => router.push('/caregiver/learning')}
      />
      <SettingsRow
        icon="shield-heart"
        label="保险信息"
        desc="意外险 / 责任险保障说明"
        onPress={() => router.push('/caregiver/insurance')}
      />
    </AccountMenu>
  )
}
