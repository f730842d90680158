import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import { Screen } from '@/core/ui/screen'
import { SettingsRow, SettingsSection } from '@/core/ui/settings-rows'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import { GuestGate } from '@/session/guest-gate'
import { PageHeader } from '@/session/page-header'

export function FamilyPayContractScreen() {
  const { token, role, isLoading } = useAuth()
  const router = useSafeRouter()

  if (isLoading) {
    return (
      <Screen>
        <View className="flex-1 items-center justify-center">
          <Text className="text-muted">…</Text>
        </View>
      </Screen>
    )
  }
  return (
    <Screen>
      <PageHeader title="支付与合同" />
      {token && role === 'family' ? (
        <View className="px-4 pt-2">
          <SettingsSection>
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
          </SettingsSection>
        </View>
      ) : (
        <GuestGate
          role="family"
          icon="credit-card"
          title="登录后查看支付与合同"
          desc="登录后可管理支付方式与查看电子合同"
        />
      )}
    </Screen>
  )
}
