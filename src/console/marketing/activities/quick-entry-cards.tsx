import { View } from 'react-native'
import { Lane, Lanes, Line, Loaded, Toggle } from '@/console/kit'
import { catalogCities, useInspect, useMay, usePageCity, usePageCityName } from '@/console/shell'
import { ENTRY_KEEPERS } from '@/console/shell/rights'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Icon } from '@/core/ui/icon/icon'
import { useAuth } from '@/session/auth-context'
import { allOfOrFailure } from '../all-of-or-failure'
import { type QuickEntrySetting, quickEntrySettings, toggleQuickEntry } from './activity-requests'

const ENTRIES = [
  {
    key: 'community-activity',
    title: '社区活动快捷预约',
    description: '首页展示社区文娱活动快捷入口卡片',
    icon: 'people-group',
    tone: 'pink',
    ground: 'bg-pink-soft',
  },
  {
    key: 'festival-care',
    title: '节日关怀快捷预约',
    description: '首页展示节日关怀定制快捷入口卡片',
    icon: 'gift',
    tone: 'warning',
    ground: 'bg-warning-soft',
  },
] as const

const wordFor = (isOn: boolean) => (isOn ? '显示' : '隐藏')

export function QuickEntryCards() {
  const settings = useScreenQuery(quickEntrySettings)
  const cities = useScreenQuery(catalogCities)
  return (
    <Loaded query={allOfOrFailure({ settings, cities })}>
      {(read) => (
        <Lanes>
          {ENTRIES.map((entry) => (
            <Lane key={entry.key} width={400}>
              <EntryCard entry={entry} {...read} />
            </Lane>
          ))}
        </Lanes>
      )}
    </Loaded>
  )
}

type CardProps = {
  entry: (typeof ENTRIES)[number]
  settings: QuickEntrySetting[]
  cities: { id: number; name: string }[]
}

function EntryCard({ entry, settings, cities }: CardProps) {
  const { profile } = useAuth()
  const city = usePageCity()
  const mayWrite = useMay()(ENTRY_KEEPERS)
  const isReadonly = useInspect().isReadonly || !mayWrite
  const toggle = useAction((isOn: boolean) => toggleQuickEntry(entry.key, isOn), {
    failed: '操作失败',
  })
  // A switch of headquarters counts for the whole country, so it must not say "本城".
  const isNational = usePageCityName() === undefined
  const cityId = isNational ? 0 : Number(city?.id || profile?.org?.id)

  const records = settings.filter(({ entry_key }) => entry_key === entry.key)
  const national = Boolean(records.find(({ city_id }) => city_id === 0)?.enabled ?? true)
  const ofCities = records.filter(({ city_id }) => city_id > 0)
  const own = ofCities.find(({ city_id }) => city_id === cityId)
  const overrides = ofCities.map(
    ({ city_id, enabled }) =>
      (cities.find(({ id }) => id === city_id)?.name ?? `城市${city_id}`) + wordFor(enabled),
  )

  return (
    <View className="min-h-22 flex-row items-center gap-3 rounded-md border border-line p-3">
      <View className={`size-10 items-center justify-center rounded-lg ${entry.ground}`}>
        <Icon name={entry.icon} tone={entry.tone} size={18} />
      </View>
      <View className="flex-1 gap-0.5">
        <Line strong>{entry.title}</Line>
        {!isNational && <Line quiet>{`总部默认：${wordFor(national)}（只读）`}</Line>}
        <Line quiet>{entry.description}</Line>
        {isNational && overrides.length > 0 && (
          <Line quiet tone="warning">{`城市覆盖：${overrides.join('、')}`}</Line>
        )}
      </View>
      <View className="items-end">
        {!isNational && (
          <Line quiet tone={own ? 'warning' : 'muted'}>
            本城内容（可编辑）
          </Line>
        )}
        <View>
          <Toggle
            label={entry.title}
            value={own ? Boolean(own.enabled) : national}
            disabled={isReadonly || toggle.isBusy}
            onChange={toggle.run}
          />
        </View>
      </View>
    </View>
  )
}
