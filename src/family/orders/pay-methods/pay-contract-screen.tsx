import { useSafeRouter } from '@/core/router/safe-router'
import { SettingsRow } from '@/core/ui/settings-rows'
import { AccountMenu } from '@/session/account-menu'

export function FamilyPayContractScreen() {
  const router = useSafeRouter()
  return (
    <AccountMenu
      title="支付与合同"
      guest={{
        icon: 'credit-card',
        title: '登录后查看支付与合同',
        desc: '登录后可管理支付方式与查看电子合同',
      }}
    >
      <SettingsRow
        icon="credit-card"
        label="支付方式"
        desc="银行卡 / 微信 / 支付宝"
        onPress={() => router.push('/family/pay-methods')}
      />
      <SettingsRow
        icon="file-signature"
        label="电子合同"
        desc="已签署协议归档查看"
        onPress={() => router.push('/family/contracts')}
      />
    </AccountMenu>
  )
}
