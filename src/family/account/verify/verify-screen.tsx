import { View } from 'react-native'
import { maskPhone } from '@/core/format/phone-number'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Screen } from '@/core/ui/screen'
import { LoadingView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { type FamilyMe, familyMe } from '../profile/profile-requests'
import { VerifyForm } from './verify-form'

/** A family member's real name, proven with the ID card in one submission. */
export function FamilyVerifyScreen() {
  const { ready } = useRequireAuth('family')
  const query = useScreenQuery({ ...familyMe, enabled: ready })

  if (!ready) {
    return (
      <Screen>
        <LoadingView />
      </Screen>
    )
  }
  return (
    <Screen>
      <PageHeader title="实名认证" />
      <View className="gap-3 px-4 pb-8">
        <Text className="text-caption text-muted">
          上传身份证完成自动识别，提交后即完成认证，无需人脸核验
        </Text>
        <QueryView query={query}>
          {(me) => (me.id_verified === true ? <VerifiedCard me={me} /> : <VerifyForm me={me} />)}
        </QueryView>
      </View>
    </Screen>
  )
}

function VerifiedCard({ me }: { me: FamilyMe }) {
  return (
    <Card className="items-center gap-2 py-10">
      <View className="mb-2 h-20 w-20 items-center justify-center rounded-full bg-success-soft">
        <Icon name="shield-halved" tone="success" size={36} />
      </View>
      <Text role="heading" className="text-title font-bold">
        已完成实名认证
      </Text>
      <Text className="text-lead">
        {me.real_name} · {me.phone ? maskPhone(me.phone) : ''}
      </Text>
      <Text className="text-center text-muted">下单、支付、退款等全部功能已解锁</Text>
    </Card>
  )
}
