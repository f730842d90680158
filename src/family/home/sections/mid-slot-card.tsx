import { View } from 'react-native'
import { entryIn, safeArray } from '@/core/format/safe'
import { Carousel } from '@/core/ui/carousel'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import { useColor } from '@/core/ui/use-color'
import type { AdSlot, AdSlotItem } from '@/domain/home/blocks/ad-slot'
import { CustomAdCard } from '@/domain/home/blocks/custom-ad/custom-ad-card'
import { HOME_BUSINESS_ROUTES } from '@/domain/home/home-links'

type Props = { slot: AdSlot; onPressItem: (item: AdSlotItem) => void }

/** One ad place of the home: up to three pages that follow each other by themselves. */
export function MidSlotCard({ slot, onPressItem }: Props) {
  const items = safeArray(slot.items).filter(Boolean).slice(0, 3)
  if (items.length === 0) {
    return (
      <View className="h-27 flex-1 items-center justify-center gap-2 rounded-2xl bg-line">
        <Icon name="rectangle-ad" tone="muted" size={20} />
        <Text className="text-caption text-muted">广告位预留</Text>
      </View>
    )
  }
  return (
    <View className="h-27 flex-1 overflow-hidden rounded-2xl bg-line">
      <Carousel
        label={slot.title || '广告'}
        height={108}
        interval={slot.interval_seconds}
        autoPlay
        marksInside
        pages={items.map((item, index) => (
          <AdPage key={index} item={item} onPress={() => onPressItem(item)} />
        ))}
      />
    </View>
  )
}

function AdPage({ item, onPress }: { item: AdSlotItem; onPress: () => void }) {
  if (item.item_type === 'custom') {
    return <CustomAdCard layout="mini" data={item.custom_data ?? {}} onPress={onPress} />
  }
  const isBusiness = item.item_type === 'business'
  const target = item.target_id ?? ''
  const business = isBusiness ? entryIn(HOME_BUSINESS_ROUTES, target) : undefined
  const label = isBusiness ? (business?.label ?? '内部业务') : (item.title ?? '')
  const backgroundColor = useColor(business?.tone ?? (isBusiness ? 'brand' : 'brand-deep'))
  const hasPicture = !isBusiness && item.image_url
  return (
    <Press label={label || '广告'} onPress={onPress} className="h-full justify-end">
      {hasPicture ? (
        <SmartImage uri={item.image_url} className="absolute inset-0" />
      ) : (
        <View className="absolute inset-0" style={{ backgroundColor }} />
      )}
      <View className="absolute inset-0 bg-linear-to-b from-transparent from-20% to-black/65" />
      <View className="gap-1.5 p-2.5 pb-4">
        {business && (
          <View className="size-7 items-center justify-center rounded-lg bg-white/20">
            <Icon name={business.icon} tone="surface" size={14} />
          </View>
        )}
        <Text numberOfLines={2} className="text-caption font-semibold text-white">
          {label}
        </Text>
      </View>
    </Press>
  )
}
