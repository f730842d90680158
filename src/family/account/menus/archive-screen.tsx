import { useSafeRouter } from '@/core/router/safe-router'
import { SettingsRow } from '@/core/ui/settings-rows'
import { AccountMenu } from '@/session/account-menu'

export function FamilyArchiveScreen() {
  const router = useSafeRouter()
  return (
    <AccountMenu
      title="家庭档案"
      guest={{
        icon: 'folder-open',
        title: '登录后查看家庭档案',
        desc: '登录后可管理老人健康档案、服务地址与收藏',
      }}
    >
      <SettingsRow
        icon="folder"
        label="我的档案"
        desc="基础信息 · 老人照护 · 家政/母婴/维修搬家"
        onPress={() => router.push('/family/my-profiles')}
      />
      <SettingsRow
        icon="heart-pulse"
        label="老人健康档案"
        desc="全国通用 · 随单推送"
        onPress={() => router.push('/family/elders')}
      />
      <SettingsRow
        icon="location-dot"
        label="服务地址管理"
        desc="地址绑定服务片区"
        onPress={() => router.push('/family/addresses')}
      />
      <SettingsRow
        icon="bookmark"
        label="我的收藏"
        desc="收藏的文章随时回看"
        onPress={() => router.push('/family/favorites')}
      />
    </AccountMenu>
  )
}
