import { queryOptions } from '@tanstack/react-query'
import { useState } from 'react'
import { View } from 'react-native'
import { Control, Dialog, FailureNotice, Line, Loading } from '@/console/kit'
import { readList } from '@/core/api/request'
import { IN_EVERY_SCOPE } from '@/core/query/use-cache-per-login'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'

const openedCities = queryOptions({
  queryKey: ['console', 'finance-cities'],
  queryFn: () => readList<{ id: number; name: string }>('/api/v1/location/cities'),
  meta: IN_EVERY_SCOPE,
})

const NATIONWIDE = { id: null, name: '全国' }

type Props = {
  /** The chosen city; null for the whole country. */
  value: number | null
  onChange: (cityId: number | null) => void
  locked?: boolean
  lockedLabel?: string
}

/** Whose money the finance pages show. It stands above them, in the data scope's place. */
export function FinanceCitySwitcher({ value, onChange, locked, lockedLabel }: Props) {
  const cities = useScreenQuery(openedCities)
  const [isOpen, setOpen] = useState(false)
  const choices = [NATIONWIDE, ...(cities.data ?? [])]
  const label = locked
    ? lockedLabel || '巡检锁定'
    : (choices.find(({ id }) => id === value)?.name ?? '已选城市')

  function choose(id: number | null) {
    onChange(id)
    setOpen(false)
  }

  return (
    <View className="flex-row justify-end">
      <Control
        label={`财务城市：${label}`}
        disabled={locked}
        onPress={() => setOpen(true)}
        className={`h-8 flex-row items-center gap-2 rounded-md border border-edge bg-surface px-3 ${
          locked ? 'opacity-50' : 'hover:border-brand'
        }`}
      >
        <Icon name={locked ? 'lock' : 'city'} tone="brand" size={13} />
        <Text className="text-caption text-muted">财务城市</Text>
        <Text numberOfLines={1} className="text-caption font-medium text-brand">
          {label}
        </Text>
        {locked ? null : <Icon name="chevron-down" tone="muted" size={11} />}
      </Control>
      {isOpen ? (
        <Dialog title="选择财务城市" onClose={() => setOpen(false)}>
          <View role="radiogroup" aria-label="财务城市" className="gap-1">
            {choices.map(({ id, name }) => (
              <CityRow key={id} name={name} isOn={id === value} onPress={() => choose(id)} />
            ))}
          </View>
          {cities.isPending ? <Loading /> : null}
          {cities.data?.length === 0 ? <Line quiet>暂无已开通城市</Line> : null}
          <FailureNotice query={cities} />
        </Dialog>
      ) : null}
    </View>
  )
}

function CityRow({ name, isOn, onPress }: { name: string; isOn: boolean; onPress: () => void }) {
  return (
    <Control
      role="radio"
      label={name}
      aria-checked={isOn}
      onPress={onPress}
      className={`h-10 flex-row items-center justify-between rounded-md px-3 ${
        isOn ? 'bg-brand-soft' : 'hover:bg-ink/8'
      }`}
    >
      <Text className={`text-caption ${isOn ? 'font-semibold text-brand' : ''}`}>{name}</Text>
      {isOn ? <Icon name="check" tone="brand" size={12} /> : null}
    </Control>
  )
}
