import { ScrollView, View } from 'react-native'
import { type CaregiverMe, caregiverMe } from '@/caregiver/work/caregiver-me'
import { safeArray } from '@/core/format/safe'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Rows } from '@/core/ui/row'
import { Screen } from '@/core/ui/screen'
import { EmptyView } from '@/core/ui/state-views'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { useSignedIn } from '../use-signed-in'
import { Fact, PasswordCard, PhoneFact } from './security-parts'

export function CgSecurityScreen() {
  const isSignedIn = useSignedIn('caregiver')
  const query = useScreenQuery({ ...caregiverMe(), enabled: isSignedIn })
  return (
    <Screen>
      <PageHeader title="账号安全" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        {isSignedIn ? (
          <QueryView query={query}>{(me) => <Security me={me} />}</QueryView>
        ) : (
          <EmptyView icon="user-lock" text="请先登录" />
        )}
      </ScrollView>
    </Screen>
  )
}

function Security({ me }: { me: CaregiverMe }) {
  const router = useSafeRouter()
  const certs = safeArray(me.certs).length
  return (
    <>
      <Rows>
        <PhoneFact of="caregiver" label="登录手机号" />
        <Fact label="姓名">
          <Text>{me.name || '未实名'}</Text>
        </Fact>
        <Fact
          label="实名认证"
          onPress={me.id_verified ? undefined : () => router.push('/caregiver/verify')}
        >
          <Badge isOk={me.id_verified} ok="已认证" open="未认证 · 去认证" />
        </Fact>
        <Fact label="人脸活体检测">
          <Badge isOk={me.face_check_status === 'passed'} ok="已通过" open="待完成" />
        </Fact>
        <Fact label="三重认证资料">
          <Badge isOk={me.status === 'approved'} ok="已全部通过" open="待完善" />
        </Fact>
        <Fact label="具备证书">
          <Badge isOk={certs > 0} ok={`${certs} 本`} open="0 本" />
        </Fact>
      </Rows>
      <PasswordCard of="caregiver" />
      <View className="gap-1 rounded-2xl bg-line px-4 py-3">
        <Text className="font-bold">安全提示</Text>
        <Text className="text-caption">
          手机号绑定与换绑均可在本页自助完成（换绑需同时验证旧手机号与新手机号）。为保障接单与收入结算，请勿将账号借给他人使用。
        </Text>
      </View>
      <Button
        kind="soft"
        icon="headset"
        label="联系客服办理"
        onPress={() => router.push('/caregiver/chat', { convScene: 'support' })}
      />
    </>
  )
}

const Badge = ({ isOk, ok, open }: { isOk?: boolean; ok: string; open: string }) => (
  <StatusPill status={isOk ? { text: ok, tone: 'success' } : { text: open, tone: 'warning' }} />
)
