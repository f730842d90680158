import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Chevron } from '@/core/ui/row'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { ServiceDetailPanel } from '@/support/service-detail-panel'
import { badgesOf, cautionsOf, durationText, priceAndUnit } from './service-row-text'

type Props = {
  /** How the page calls the service. */
  entry: { label?: string; note?: string }
  record: CatalogItem
  /** How the row's box stands. Without a box the row opens the service. */
  box?: 'empty' | 'ticked' | 'locked'
  onPress: () => void
  /** Whether the details below the row are open. */
  expanded: boolean
  onToggle: () => void
}

export function ServiceRow({
  entry: { label, note },
  record,
  box,
  onPress,
  expanded,
  onToggle,
}: Props) {
  const { name, is_medical, item_meta } = record
  const title = label || name
  const duration = durationText(record, note)
  const { amount, unit } = priceAndUnit(record)
  const badges = badgesOf(item_meta)
  const { invasive, inhouse } = cautionsOf(item_meta)
  return (
    <>
      <Press
        role={box ? 'checkbox' : 'button'}
        aria-checked={box ? box === 'ticked' : undefined}
        label={`${title}，${duration}，${amount}${unit}${box === 'locked' ? '，暂不可组合' : ''}`}
        onPress={onPress}
        className="flex-row gap-3 px-4 pt-2.5 active:bg-page"
      >
        {box ? (
          <View className="w-6 items-center pt-0.5">
            <Box state={box} />
          </View>
        ) : null}
        <View className="min-w-0 flex-1 gap-1">
          <View className="flex-row flex-wrap items-center gap-x-2 gap-y-1">
            <Text className="font-semibold">{title}</Text>
            {is_medical ? <Tag text="医疗" tone="cyan" /> : null}
            {note ? <Tag text={note} tone="warning" /> : null}
            {item_meta?.long_term_care ? <Tag text="长护险可申报" tone="brand" /> : null}
          </View>
          <Text numberOfLines={2} className="text-muted">
            {duration}
          </Text>
          {badges.length > 0 && (
            <View className="flex-row flex-wrap gap-1.5">
              {badges.map((badge) => (
                <Tag key={badge.text} {...badge} />
              ))}
            </View>
          )}
        </View>
        <View className="flex-row items-start gap-2">
          <Text className="text-lead font-bold text-price">
            {amount}
            <Text className="text-caption text-muted">{unit}</Text>
          </Text>
          {box ? null : (
            <View className="pt-1.5">
              <Chevron />
            </View>
          )}
        </View>
      </Press>
      <View className={`-mt-1 ${box ? 'pr-4 pl-13' : 'px-4'}`}>
        <ServiceDetailPanel
          meta={item_meta}
          item={record}
          expanded={expanded}
          onToggle={onToggle}
          extraNotes={
            invasive || inhouse ? (
              <>
                {invasive ? <Text className="text-danger">{invasive}</Text> : null}
                {inhouse ? <Text className="text-cyan">{inhouse}</Text> : null}
              </>
            ) : null
          }
        />
      </View>
    </>
  )
}

function Box({ state }: { state: NonNullable<Props['box']> }) {
  if (state === 'locked') return <Icon name="lock" tone="faint" size={18} />
  if (state === 'ticked') return <Icon name="square-check" tone="brand" size={24} />
  return <View className="m-px h-5.5 w-5.5 rounded-md border-2 border-edge bg-surface" />
}
