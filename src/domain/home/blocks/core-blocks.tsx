import { View } from 'react-native'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { NamedIcon } from '@/core/ui/icon/named-icon'
import { Chevron } from '@/core/ui/row'
import { SmartImage } from '@/core/ui/smart-image'
import { Strip } from '@/core/ui/strip'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { useColor } from '@/core/ui/use-color'
import type { AdSlot } from './ad-slot'
import { BlockHeading, Tap, UnsetBlock } from './block-parts'
import { listOf, pickedEntries } from './block-rules'
import { safeColor } from './custom-ad/custom-ad'
import type { BlockHost, BlockProps, HotService } from './home-block-data'

// The family home draws these blocks in its own way, but for the packages that were picked: this is
// how they look on any other page.

const TILE_GROUNDS = [
  'bg-line',
  'bg-navy-soft',
  'bg-warning-soft',
  'bg-plum-soft',
  'bg-pink-soft',
  'bg-brand-soft',
]

export function ServiceGridBlock({ block, data, ...host }: BlockProps<'serviceGrid'>) {
  const entries = pickedEntries(block.categoryIds, block.items, data.categories).slice(0, 8)
  if (entries.length === 0) return <UnsetBlock text="未配置分类" />
  const columns = Number(block.layout?.columns) || 3
  return (
    <View>
      <BlockHeading title={block.title} />
      <Card flush className="flex-row flex-wrap py-2">
        {entries.map(({ id, name, icon, color }, index) => {
          const ground = safeColor(color, '')
          return (
            <View key={id} style={{ width: `${100 / columns}%` }}>
              <Tap
                host={host}
                to={{ type: 'category', value: String(id), label: name }}
                className="items-center gap-2 px-1 py-2"
              >
                <View
                  className={`size-12 items-center justify-center rounded-2xl ${TILE_GROUNDS[index % TILE_GROUNDS.length]}`}
                  style={ground ? { backgroundColor: ground } : undefined}
                >
                  <NamedIcon
                    name={icon}
                    fallback="house-medical"
                    size={22}
                    tone={ground && isDark(ground) ? 'surface' : 'brand'}
                  />
                </View>
                <Text numberOfLines={1} className="text-caption">
                  {name}
                </Text>
              </Tap>
            </View>
          )
        })}
      </Card>
    </View>
  )
}

/** Whether white is easier to see on a colour than the brand's green. */
function isDark(hex: string) {
  const digits = hex.length === 4 ? hex.replace(/[^#]/g, '$&$&') : hex
  const [red, green, blue] = [1, 3, 5].map((at) => Number.parseInt(digits.slice(at, at + 2), 16))
  return 0.3 * red! + 0.59 * green! + 0.11 * blue! < 160
}

export function ComboBannerBlock({ block, data, ...host }: BlockProps<'comboBanner'>) {
  const packages = pickedEntries(block.packageIds, block.packages, data.packages).slice(0, 3)
  if (packages.length === 0) return <UnsetBlock text="未配置套餐" />
  // The family home has them below a banner with the title.
  const isBelowBanner = listOf(block.packageIds).length > 0
  return (
    <View>
      <BlockHeading title={isBelowBanner ? undefined : block.title} />
      <View className="gap-2">
        {packages.map(({ id, name, description, monthly_price, price }) => (
          <Card key={id} flush>
            <Tap
              host={host}
              to={{ type: 'package', value: String(id), label: name }}
              className="flex-row items-center gap-3 p-3"
            >
              <View className="size-11 items-center justify-center rounded-xl bg-brand-soft">
                <Icon name="layer-group" tone="brand" size={18} />
              </View>
              <View className="flex-1">
                <Text numberOfLines={1} className="font-semibold">
                  {name}
                </Text>
                <Text numberOfLines={1} className="text-caption text-muted">
                  {description}
                </Text>
              </View>
              <Text className="text-lead font-bold text-price">
                ¥{monthly_price ?? price ?? '-'}
              </Text>
            </Tap>
          </Card>
        ))}
      </View>
    </View>
  )
}

const AD_PLACES = ['left', 'middle', 'right']

export function ExperienceAdsBlock({ data, ...host }: BlockProps<'experienceAds'>) {
  const slots = listOf(data.ads).slice(0, AD_PLACES.length)
  return (
    <View className="flex-row gap-2.5" aria-busy={data.adsLoading}>
      {data.adsLoading
        ? AD_PLACES.map((place) => <View key={place} className="h-27 flex-1 rounded-xl bg-ink/8" />)
        : slots.length === 0
          ? AD_PLACES.map((place) => (
              <View
                key={place}
                className="h-27 flex-1 items-center justify-center gap-2 rounded-xl bg-line"
              >
                <Icon name="rectangle-ad" tone="muted" size={20} />
                <Text className="text-caption text-muted">广告位预留</Text>
              </View>
            ))
          : slots.map((slot) => <AdCard key={slot.slot_code} slot={slot} host={host} />)}
    </View>
  )
}

function AdCard({ slot, host }: { slot: AdSlot; host: BlockHost }) {
  const items = listOf(slot.items)
  const { title, image_url, link_url } = items[0] ?? {}
  const label = title || slot.title || ''
  return (
    <Tap
      host={host}
      to={link_url ? { type: 'page', value: link_url, label } : null}
      label={label || '广告位预留'}
      className="h-27 flex-1 justify-end overflow-hidden rounded-xl bg-brand-deep"
    >
      {image_url ? <SmartImage uri={image_url} className="absolute inset-0" /> : null}
      <View className="absolute inset-0 bg-linear-to-b from-transparent from-40% to-black/65" />
      <View className="p-2">
        <Text numberOfLines={2} className="text-caption font-semibold text-white">
          {label || '广告位预留'}
        </Text>
        {items.length > 1 && (
          <Text className="text-caption text-white/85">{items.length} 项轮播</Text>
        )}
      </View>
    </Tap>
  )
}

export function QuickEntriesBlock({ block, data, ...host }: BlockProps<'quickEntries'>) {
  const plainGround = useColor('line')
  const entries = listOf(block.items)
  const hot = block.hotEnabled === false ? [] : listOf(data.hotServices).slice(0, 8)
  if (entries.length + hot.length === 0) return <UnsetBlock text="未配置快捷入口" />
  return (
    <View className="gap-4">
      {entries.length > 0 && (
        <View className="flex-row flex-wrap gap-2.5">
          {entries.map(({ icon, bg, title, link }, index) => (
            <View
              // Entries have no name of their own, and titles may repeat.
              key={`${index} ${title}`}
              className="min-w-[44%] flex-1 rounded-2xl"
              style={{ backgroundColor: safeColor(bg, plainGround) }}
            >
              <Tap
                host={host}
                to={typeof link === 'string' ? { type: 'page', value: link, label: title } : link}
                className="min-h-14 flex-row items-center gap-2.5 px-4"
              >
                <NamedIcon name={icon} fallback="bolt" tone="brand" size={18} />
                <Text numberOfLines={1} className="shrink font-semibold">
                  {title}
                </Text>
              </Tap>
            </View>
          ))}
        </View>
      )}
      {hot.length > 0 && (
        <View>
          <BlockHeading title={block.hotTitle || '热门服务'} />
          <Strip>
            <View className="flex-row gap-2.5">
              {hot.map((service) => (
                <HotCard key={`${service.kind} ${service.id}`} service={service} host={host} />
              ))}
            </View>
          </Strip>
        </View>
      )}
    </View>
  )
}

function HotCard({ service, host }: { service: HotService; host: BlockHost }) {
  const { id, kind, name, price, cover_image } = service
  const isPackage = kind === 'package'
  const to = isPackage
    ? { type: 'package', value: String(id), label: name }
    : { type: 'category', value: `service-item-${id}`, label: name }
  return (
    <Tap host={host} to={to} className="w-33 overflow-hidden rounded-2xl bg-surface">
      {cover_image ? (
        <SmartImage uri={cover_image} style={{ height: 88 }} />
      ) : (
        <View className="h-22 items-center justify-center bg-brand-soft">
          <Icon name={isPackage ? 'box-open' : 'hand-holding-heart'} tone="brand" size={26} />
        </View>
      )}
      <View className="gap-0.5 p-2.5">
        <Text numberOfLines={1} className="text-caption font-semibold">
          {name}
        </Text>
        <Text className="font-bold text-price">¥{price ?? '-'}</Text>
      </View>
      {isPackage && (
        <View className="absolute top-2 left-2 rounded-md bg-warning px-1.5 py-0.5">
          <Text className="text-caption font-semibold text-white">套餐</Text>
        </View>
      )}
    </Tap>
  )
}

const MALL = { type: 'mall', value: 'mall', label: '适老商城' }

export function MallBannerBlock({ block, ...host }: BlockProps<'mallBanner'>) {
  const { title, subtitle, icon, bgColor } = block
  return (
    <View
      className="overflow-hidden rounded-2xl"
      style={{ backgroundColor: safeColor(bgColor, palette.mallBanner) }}
    >
      <Tap host={host} to={MALL} className="flex-row items-center gap-3 p-4">
        <View className="size-11 items-center justify-center rounded-xl bg-white/20">
          <NamedIcon name={icon} fallback="cart-shopping" tone="surface" size={20} />
        </View>
        <View className="flex-1">
          <Text numberOfLines={1} className="text-lead font-bold text-white">
            {title || '适老商城'}
          </Text>
          {subtitle ? (
            <Text numberOfLines={1} className="text-caption text-white/85">
              {subtitle}
            </Text>
          ) : null}
        </View>
        <Chevron tone="surface" />
      </Tap>
    </View>
  )
}
