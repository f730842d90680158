import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { useForm } from '@/core/form/use-form'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { BasicForm, basicValues } from './basic-form'
import { BusinessProfiles, ElderProfiles } from './profile-lists'
import { familyBasicProfile } from './profile-requests'

const TABS = [
  { key: 'basic', label: '基础信息', icon: 'id-card' },
  { key: 'elder_care', label: '老人照护', icon: 'heart-pulse' },
  { key: 'housekeeping', label: '家政服务', icon: 'broom' },
  { key: 'maternity', label: '母婴服务', icon: 'baby' },
  { key: 'repair_move', label: '维修搬家', icon: 'screwdriver-wrench' },
] as const

type Tab = (typeof TABS)[number]

/** All that the platform keeps of a family, in one place. */
export function FamilyMyProfilesScreen() {
  const { ready } = useRequireAuth('family')
  const [tab, setTab] = useState<Tab>(TABS[0])
  const basic = useScreenQuery({ ...familyBasicProfile, enabled: ready })
  // Held here: what was typed stays while another tab is looked at.
  const form = useForm(basicValues(basic.data))
  useLeaveQuestion(form.isChanged, '基础信息尚未保存')

  if (!ready) return <Screen />
  return (
    <Screen>
      <PageHeader title="我的档案" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <Card flush>
          <View role="tablist">
            {TABS.map((one) => (
              <TabRow key={one.key} tab={one} isOn={one === tab} onPress={() => setTab(one)} />
            ))}
          </View>
        </Card>
        {tab.key === 'basic' ? (
          <QueryView query={basic}>
            {(profile) => <BasicForm profile={profile} form={form} />}
          </QueryView>
        ) : tab.key === 'elder_care' ? (
          <ElderProfiles />
        ) : (
          <BusinessProfiles type={tab.key} icon={tab.icon} title={`${tab.label}档案`} />
        )}
      </ScrollView>
    </Screen>
  )
}

function TabRow({ tab, isOn, onPress }: { tab: Tab; isOn: boolean; onPress: () => void }) {
  return (
    <Press
      role="tab"
      aria-selected={isOn}
      onPress={onPress}
      className={`flex-row items-center gap-3 px-4 ${isOn ? 'bg-brand' : ''}`}
    >
      <Icon name={tab.icon} tone={isOn ? 'surface' : 'brand'} />
      <Text className={`flex-1 font-semibold ${isOn ? 'text-surface' : ''}`}>{tab.label}</Text>
      {isOn ? <Icon name="check" tone="surface" size={14} /> : null}
    </Press>
  )
}
