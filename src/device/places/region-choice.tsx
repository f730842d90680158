import { useRef, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { DIRECT_CITY } from '@/core/format/address'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { useNewest } from '@/core/use-newest'
import { type DivisionNode, fetchDivisionPath } from './region-requests'
import { type RegionLevel, useRegionColumns } from './use-region-columns'

export type RegionChoiceProps = {
  /** The division that is chosen when it opens. */
  value?: string | null
  title?: string
  /** How deep the choice goes: to the province, the city or, unless said, the district. */
  maxLevel?: RegionLevel
  /** The path leads from the province down; it is empty when it could not be read. */
  onConfirm: (code: string, path: DivisionNode[]) => void
  onClose: () => void
}

export function RegionChoice({
  value,
  title = '选择省市区',
  maxLevel = 3,
  onConfirm,
  onClose,
}: RegionChoiceProps) {
  const regions = useRegionColumns(value ?? undefined, maxLevel)
  const [isConfirming, setConfirming] = useState(false)
  const { watch } = useNewest()

  const confirm = async () => {
    const isOpen = watch()
    setConfirming(true)
    const path = await fetchDivisionPath(regions.chosen).catch(() => [])
    if (!isOpen()) return
    setConfirming(false)
    onConfirm(
      regions.chosen,
      path.filter(({ name }) => name !== DIRECT_CITY),
    )
    onClose()
  }

  const { provinces, cities, districts } = regions
  const isMunicipality = provinces.some(
    ({ code, municipality }) => code === regions.province && municipality,
  )
  return (
    <View className="shrink">
      <View className="flex-row items-center px-2 pb-2">
        <HeaderButton label="取消" onPress={onClose} />
        <Text role="heading" className="flex-1 text-center text-lead font-bold">
          {title}
        </Text>
        <HeaderButton
          label="确定"
          isMain
          busy={isConfirming}
          disabled={!regions.chosen}
          onPress={() => void confirm()}
        />
      </View>
      <View className="h-96 shrink flex-row border-t border-line">
        {regions.isOpening ? (
          <View role="status" aria-label="加载中..." className="flex-1 items-center justify-center">
            <Spinner size={28} />
          </View>
        ) : (
          <View
            className="flex-1 flex-row"
            // What is being confirmed must not change any more.
            pointerEvents={isConfirming ? 'none' : 'auto'}
          >
            <Column
              label="省份"
              nodes={provinces}
              chosen={regions.province}
              onChoose={regions.chooseProvince}
            />
            {maxLevel > 1 && !isMunicipality && (
              <Column
                label="城市"
                nodes={cities.nodes}
                chosen={regions.city}
                onChoose={regions.chooseCity}
              />
            )}
            {maxLevel > 2 && (
              <Column
                label="区县"
                nodes={districts.nodes}
                chosen={regions.district}
                onChoose={regions.chooseDistrict}
              />
            )}
          </View>
        )}
      </View>
    </View>
  )
}
type HeaderButtonProps = {
  label: string
  onPress: () => void
  isMain?: boolean
  busy?: boolean
  disabled?: boolean
}

function HeaderButton({ label, onPress, isMain, busy = false, disabled }: HeaderButtonProps) {
  return (
    <Press
      label={label}
      disabled={disabled || busy}
      aria-busy={busy}
      onPress={onPress}
      className="min-w-16 items-center justify-center px-3"
    >
      {busy ? (
        <Spinner />
      ) : (
        <Text
          className={`text-lead ${isMain ? 'font-bold text-brand' : 'text-muted'} ${
            disabled ? 'opacity-45' : ''
          }`}
        >
          {label}
        </Text>
      )}
    </Press>
  )
}

/** The height of `h-13`. */
const ROW_HEIGHT = 52

type ColumnProps = {
  label: string
  nodes: DivisionNode[]
  /** The code of the marked one. */
  chosen: string
  onChoose: (node: DivisionNode) => void
}

function Column({ label, nodes, chosen, onChoose }: ColumnProps) {
  const scroll = useRef<ScrollView>(null)
  const showChosen = () => {
    const index = nodes.findIndex(({ code }) => code === chosen)
    scroll.current?.scrollTo({ y: Math.max(0, index - 2) * ROW_HEIGHT, animated: false })
  }
  return (
    <ScrollView
      ref={scroll}
      role="radiogroup"
      aria-label={label}
      onContentSizeChange={showChosen}
      className="flex-1 border-r border-line"
    >
      {nodes.map((node) => {
        const isChosen = node.code === chosen
        return (
          <Press
            key={node.code}
            role="radio"
            label={node.name}
            aria-checked={isChosen}
            onPress={() => onChoose(node)}
            className={`h-13 flex-row items-center gap-1 px-3 active:bg-page ${
              isChosen ? 'bg-brand-soft' : ''
            }`}
          >
            <Text className={`flex-1 ${isChosen ? 'font-bold text-brand' : ''}`}>{node.name}</Text>
            {isChosen && <Icon name="check" tone="brand" size={14} />}
          </Press>
        )
      })}
    </ScrollView>
  )
}
