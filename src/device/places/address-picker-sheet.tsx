import { useState } from 'react'
import { Keyboard, ScrollView, useWindowDimensions, View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Chevron } from '@/core/ui/row'
import { Sheet } from '@/core/ui/sheet'
import { Spinner } from '@/core/ui/spinner'
import { LoadingView } from '@/core/ui/state-views'
import { Text, TextInput } from '@/core/ui/text'
import type { MapPoint, PickedPlace, PoiItem } from './place-requests'
import { RegionPicker } from './region-picker'
import { usePlaceSearch } from './use-place-search'

export type { PickedPlace } from './place-requests'

type Props = {
  visible: boolean
  title?: string
  /** Where to look instead of around the phone. */
  initialLat?: number | null
  initialLng?: number | null
  /** Called with the chosen place. The sheet stays open until the caller closes it. */
  onSelect: (place: PickedPlace) => void
  onClose: () => void
}

/** Finds a place around the phone or by its name. */
export function AddressPickerSheet({
  visible,
  title = '周边选点',
  initialLat: lat,
  initialLng: lng,
  onSelect,
  onClose,
}: Props) {
  const start = typeof lat === 'number' && typeof lng === 'number' ? { lat, lng } : undefined
  return (
    <Sheet visible={visible} title={title} onClose={onClose}>
      <PlaceFinder start={start} onSelect={onSelect} onClose={onClose} />
    </Sheet>
  )
}

type FinderProps = Pick<Props, 'onSelect' | 'onClose'> & { start?: MapPoint }

function PlaceFinder({ start, onSelect, onClose }: FinderProps) {
  const finder = usePlaceSearch(start)
  const [isChoosingRegion, setChoosingRegion] = useState(false)
  const { height } = useWindowDimensions()
  const submit = () => {
    Keyboard.dismiss()
    void finder.search()
  }

  return (
    <View className="shrink gap-3">
      <View className="flex-row gap-3 px-5">
        <Press
          label={`搜索区域：${finder.regionLabel || ANYWHERE}`}
          onPress={() => setChoosingRegion(true)}
          className="flex-1 flex-row items-center gap-2"
        >
          <Icon name="location-dot" tone="brand" />
          <Text numberOfLines={1} className="shrink font-semibold">
            {finder.regionLabel || ANYWHERE}
          </Text>
          <Icon name="chevron-down" tone="muted" size={12} />
        </Press>
        <Button
          kind="soft"
          small
          icon="location-crosshairs"
          label={finder.isLocating ? '定位中' : '重新定位'}
          busy={finder.isLocating}
          onPress={() => void finder.locate()}
        />
      </View>

      <View className="flex-row items-center gap-3 px-5">
        <TextInput
          aria-label="地点名称"
          placeholder="搜索地点名称（如小区、医院、商场）"
          value={finder.word}
          onChangeText={finder.type}
          returnKeyType="search"
          onSubmitEditing={() => finder.search()}
          className="h-12 min-w-0 flex-1 rounded-xl border border-edge px-3 web:outline-none focus:border-brand"
        />
        <Button small label="搜索" onPress={submit} />
      </View>

      {/* The list is as high while it loads as with places, so that nothing jumps. */}
      <View className="shrink border-t border-line" style={{ height: height * 0.48 }}>
        <Results finder={finder} onSelect={onSelect} />
      </View>

      <View className="px-5">
        <Button kind="soft" label="取消" onPress={onClose} />
      </View>

      <RegionPicker
        visible={isChoosingRegion}
        title="选择城市/区县"
        onConfirm={(_code, path) => {
          setChoosingRegion(false)
          void finder.chooseRegion(path)
        }}
        onClose={() => setChoosingRegion(false)}
      />
    </View>
  )
}
/** The places scroll, not the sheet. */
PlaceFinder.screenRole = 'list' as const

const ANYWHERE = '不限区域'

type ResultsProps = Pick<Props, 'onSelect'> & { finder: ReturnType<typeof usePlaceSearch> }

function Results({ finder, onSelect }: ResultsProps) {
  const { here, places, message, notice } = finder
  const isEmpty = places.length === 0
  if (finder.isSearching || (finder.isLocating && isEmpty && !message)) {
    return <LoadingView text="正在加载周边地点…" />
  }
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerClassName="pb-3">
      {finder.isResolving ? (
        <View role="status" className="flex-row items-center gap-2 px-5 py-4">
          <Spinner />
          <Text className="text-muted">正在解析当前定位地址…</Text>
        </View>
      ) : (
        here && <Here place={here} onPress={() => onSelect(here)} />
      )}
      {notice ? <Text className="px-5 py-3 text-warning">{notice}</Text> : null}
      {places.map((place) => (
        <PlaceRow key={place.id} place={place} onSelect={onSelect} />
      ))}
      {isEmpty && !finder.isResolving && (
        <View className="items-center gap-3 px-6 py-8">
          <Text className="text-center text-lead">{message || '暂无地点'}</Text>
          {here && <Button small label="使用当前定位" onPress={() => onSelect(here)} />}
          <Text className="text-center text-muted">或关闭面板后手动填写地址</Text>
        </View>
      )}
    </ScrollView>
  )
}

function Here({ place, onPress }: { place: PickedPlace; onPress: () => void }) {
  return (
    <Press
      label={`使用当前定位：${place.name}`}
      onPress={onPress}
      className="mx-5 mt-3 mb-1 flex-row items-center gap-3 rounded-2xl bg-brand-soft p-4"
    >
      <Icon name="location-crosshairs" tone="brand" size={20} />
      <View className="min-w-0 flex-1 gap-0.5">
        <Text className="text-caption font-semibold text-brand">当前定位（点击使用）</Text>
        <Text className="text-lead font-semibold">{place.name}</Text>
        <Text className="text-muted">{place.address}</Text>
      </View>
      <Text className="text-lead font-bold text-brand">使用</Text>
    </Press>
  )
}

function PlaceRow({ place, onSelect }: { place: PoiItem } & Pick<Props, 'onSelect'>) {
  const name = place.name ?? ''
  const address = place.address ?? ''
  return (
    <Press
      label={[name, address].filter(Boolean).join('，')}
      onPress={() => onSelect({ name, address, lat: Number(place.lat), lng: Number(place.lng) })}
      className="flex-row items-center gap-3 border-b border-line px-5 py-4 active:bg-page"
    >
      <View className="min-w-0 flex-1 gap-0.5">
        <View className="flex-row items-center gap-2">
          <Text className="shrink text-lead font-semibold">{name}</Text>
          {place.source === 'reverse-grid' && (
            <Text className="rounded bg-info-soft px-1.5 text-caption text-info">逆地址解析</Text>
          )}
        </View>
        {address ? <Text className="text-muted">{address}</Text> : null}
      </View>
      <Chevron />
    </Press>
  )
}
