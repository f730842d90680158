import { ScrollView } from 'react-native'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { PageNote } from '@/core/ui/page-note'
import { Rows } from '@/core/ui/row'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { familyMe } from '@/family/account/profile/profile-requests'
import { useAuth } from '@/session/auth-context'
import { PageHeader } from '@/session/page-header'
import { useSignedIn } from '../use-signed-in'
import { Fact, PasswordCard, PhoneFact } from './security-parts'

export function FamilySecurityScreen() {
  const router = useSafeRouter()
  const { profile } = useAuth()
  // The login does not know of a verification or a new number that came after it.
  const me = useScreenQuery({ ...familyMe, enabled: useSignedIn('family') }).data
  const isVerified =
    me?.id_verified ||
    profile?.id_verified ||
    profile?.idVerified ||
    profile?.verify_status === 'approved'
  return (
    <Screen>
      <PageHeader title="账号安全" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <Rows>
          <Text role="heading" className="px-4 py-3 text-lead font-bold">
            账号信息
          </Text>
          <PhoneFact of="family" label="手机号" />
          <Fact label="登录账号">
            <Text>{profile?.account || me?.phone || profile?.phone || '—'}</Text>
          </Fact>
          <Fact
            label="实名认证"
            onPress={isVerified ? undefined : () => router.push('/family/verify')}
          >
            <Text className={`font-semibold ${isVerified ? 'text-brand' : 'text-warning'}`}>
              {isVerified ? '已认证' : '未认证 · 去认证'}
            </Text>
          </Fact>
        </Rows>
        <PasswordCard of="family" />
        <PageNote>
          手机号绑定与换绑均可在本页自助完成（换绑需同时验证旧手机号与新手机号）；如遇异常可前往「设置
          → 联系客服」在线咨询。
        </PageNote>
      </ScrollView>
    </Screen>
  )
}
