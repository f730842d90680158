import { useQuery } from '@tanstack/react-query'
import { View } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import type { PlatformCityGeo } from '../location/location-api'
import { citiesToPick } from './city-requests'

type Props = {
  currentCityId?: number | null
  onPick: (cityId: number, cityName: string) => void
}

/** Lists the opened cities, which are read each time it appears. */
export function CityPicker({ currentCityId, onPick }: Props) {
  return (
    <QueryView
      inline
      query={useQuery(citiesToPick)}
      failure="城市列表加载失败，请稍后重试"
      loading={
        <View className="h-14 items-center justify-center">
          <Spinner />
        </View>
      }
    >
      {(cities) => (
        <View className="flex-row flex-wrap gap-2">
          {cities.map((city) => (
            <CityChip
              key={city.id}
              city={city}
              isCurrent={city.id === currentCityId}
              onPress={() => onPick(city.id, city.name)}
            />
          ))}
        </View>
      )}
    </QueryView>
  )
}

type ChipProps = { city: PlatformCityGeo; isCurrent: boolean; onPress: () => void }

function CityChip({ city, isCurrent, onPress }: ChipProps) {
  const place = placeOf(city)
  return (
    <Press
      label={[city.name, place].filter(Boolean).join('，')}
      role="radio"
      aria-checked={isCurrent}
      onPress={onPress}
      className={`max-w-full flex-row items-center gap-2 rounded-xl border px-4 py-2 ${
        isCurrent ? 'border-brand bg-brand-soft' : 'border-edge bg-surface'
      }`}
    >
      <View className="shrink">
        <Text className={isCurrent ? 'font-semibold text-brand' : ''}>{city.name}</Text>
        {place ? <Text className="text-caption text-muted">{place}</Text> : null}
      </View>
      {isCurrent && <Icon name="check" tone="brand" size={14} />}
    </Press>
  )
}

/** Where the city lies, unless its name says it all. */
function placeOf({ name, province, city, county }: PlatformCityGeo): string {
  const parts = [province, city, county].map((part) => part?.trim()).filter(Boolean)
  const place = [...new Set(parts)].join(' · ')
  return place === name ? '' : place
}
