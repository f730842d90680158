import { ScrollView } from 'react-native'
import { OwnProfileGroup } from '@/account/profile-edit'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { ProfileGroup, ProfileRow } from '@/core/ui/profile-rows'
import { Screen } from '@/core/ui/screen'
import { useServiceCity } from '@/device/city/service-city'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { changeProfile, type FamilyMe, familyMe } from './profile-requests'

/** "个人资料": each row is saved by itself. */
export function FamilyProfileEditScreen() {
  const { ready } = useRequireAuth('family')
  const query = useScreenQuery({ ...familyMe, enabled: ready })
  if (!ready) return <Screen />
  return (
    <Screen>
      <PageHeader title="个人资料" />
      <ScrollView contentContainerClassName="pt-2 pb-8">
        <QueryView query={query}>{(me) => <ProfileRows me={me} />}</QueryView>
      </ScrollView>
    </Screen>
  )
}

function ProfileRows({ me }: { me: FamilyMe }) {
  const router = useSafeRouter()
  const { cityName } = useServiceCity()
  return (
    <>
      <OwnProfileGroup
        me={me}
        change={changeProfile}
        namePlaceholder="请输入真实姓名"
        region={{
          name: cityName,
          placeholder: '由服务地址决定',
          why: '地区由服务地址所在城市自动决定，暂不支持直接修改',
        }}
      />
      <ProfileGroup>
        <ProfileRow
          label="我的服务地址"
          placeholder=""
          onPress={() => router.push('/family/addresses')}
        />
        <ProfileRow
          label="我的老人档案"
          placeholder=""
          onPress={() => router.push('/family/my-profiles')}
        />
      </ProfileGroup>
      <ProfileGroup>
        <ProfileRow
          label="实名认证"
          value={me.id_verified ? '已认证' : '未认证'}
          onPress={() => router.push('/family/verify')}
        />
      </ProfileGroup>
    </>
  )
}
