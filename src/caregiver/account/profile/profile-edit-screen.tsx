import { useState } from 'react'
import { ScrollView } from 'react-native'
import { OwnProfileGroup } from '@/account/profile-edit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { ProfileGroup, ProfileRow } from '@/core/ui/profile-rows'
import { Screen } from '@/core/ui/screen'
import { AddressPickerSheet, type PickedPlace } from '@/device/places/address-picker-sheet'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { type CaregiverMe, caregiverMe } from '../../work/caregiver-me'
import { changeProfile, saveServicePlace } from './profile-requests'
import { placeLabel, regionText, workStateText } from './profile-rules'

const BY_AREA = '由服务片区决定'

/** "个人资料": each row is saved by itself. */
export function CaregiverProfileEditScreen() {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  const query = useScreenQuery({ ...caregiverMe(), enabled: ready })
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

function ProfileRows({ me }: { me: CaregiverMe }) {
  const router = useSafeRouter()
  const region = regionText(me.city_name, me.area_name)
  return (
    <>
      <OwnProfileGroup
        me={{ ...me, nickname: me.nickname || me.name }}
        change={changeProfile}
        namePlaceholder="请输入昵称"
        region={{
          name: region,
          placeholder: BY_AREA,
          why: '地区由平台分配的服务片区决定，暂不支持直接修改',
        }}
      />
      <ProfileGroup>
        <ProfileRow
          label="服务片区"
          value={me.area_name}
          onPress={() => void showAlert('服务片区', '服务片区由平台分配，暂不支持直接修改')}
        />
        <ProfileRow
          label="上岗状态"
          value={workStateText(me)}
          placeholder="待上岗"
          onPress={() => void showAlert('上岗状态', '上岗状态由平台审核决定，暂不支持直接修改')}
        />
        <ProfileRow
          label="接单认证"
          value={me.id_verified ? '已认证' : '未认证'}
          onPress={() => router.push('/caregiver/qualifications')}
        />
      </ProfileGroup>
      <ProfileGroup>
        <ServicePlaceRow region={region} />
        <ProfileRow
          label="提现账户"
          placeholder=""
          onPress={() => router.push('/caregiver/payout')}
        />
      </ProfileGroup>
    </>
  )
}

function ServicePlaceRow({ region }: { region: string }) {
  const [isPicking, setPicking] = useState(false)
  const [saved, setSaved] = useState('')
  const save = useAction((place: PickedPlace) => saveServicePlace(place), {
    done: (isSaved) =>
      isSaved
        ? { title: '已保存', text: '服务地址已更新' }
        : { title: '无法保存', text: '该地点所在城市暂未开通服务' },
    failed: '保存失败',
    onDone(isSaved, place) {
      if (isSaved) setSaved(placeLabel(place))
    },
  })
  return (
    <>
      <ProfileRow
        label="我的服务地址"
        value={saved || region}
        placeholder={BY_AREA}
        onPress={() => setPicking(true)}
      />
      <AddressPickerSheet
        visible={isPicking}
        title="选择服务地址"
        onSelect={(place) => {
          setPicking(false)
          if (placeLabel(place)) void save.run(place)
        }}
        onClose={() => setPicking(false)}
      />
    </>
  )
}
