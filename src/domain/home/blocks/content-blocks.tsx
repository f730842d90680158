import { useWindowDimensions, View } from 'react-native'
import { Card } from '@/core/ui/card'
import { Carousel } from '@/core/ui/carousel'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { NamedIcon } from '@/core/ui/icon/named-icon'
import { Chevron } from '@/core/ui/row'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import { COURSE_COVER } from '../course-cover'
import { BlockHeading, Tap, UnsetBlock } from './block-parts'
import { limitOf, listOf, pickedEntries } from './block-rules'
import type { BlockHost, BlockProps, OfferedCourse, OfferedProduct } from './home-block-data'

const ALL_ARTICLES = { type: 'page', value: 'family-article-list', label: '全部文章' }
const ALL_COURSES = { type: 'page', value: 'family-video-list', label: '全部课程' }

export function CarouselBlock({ block, data: _, ...host }: BlockProps<'carousel'>) {
  const { interval, autoPlay, radius = 16 } = block
  // A narrow phone shows the whole picture too: there are words in it.
  const height = Math.min(140, (useWindowDimensions().width - 32) * 0.39)
  const slides = listOf(block.slides).filter(({ image }) => image)
  if (slides.length === 0) return <UnsetBlock text="未配置轮播图" />
  return (
    <Carousel
      label="轮播图"
      height={height}
      radius={radius}
      interval={interval}
      autoPlay={autoPlay === true}
      pages={slides.map(({ image, link }, index) => (
        // The same picture may stand twice.
        <Tap key={`${index} ${image}`} host={host} to={link} label={link?.label}>
          <SmartImage uri={image} style={{ height }} />
        </Tap>
      ))}
    />
  )
}

export function ServiceGuaranteeBlock({ block }: BlockProps<'serviceGuarantee'>) {
  return (
    <View>
      <BlockHeading title={block.title} />
      <Card flush className="min-h-4 px-4">
        {listOf(block.items).map(({ icon, title, desc }, index) => (
          <View
            key={`${index} ${title}`}
            className={`flex-row items-center gap-3 py-3 ${index > 0 ? 'border-t border-line' : ''}`}
          >
            <View className="size-10 items-center justify-center rounded-full bg-brand-soft">
              <NamedIcon name={icon} fallback="shield-halved" tone="brand" size={18} />
            </View>
            <View className="flex-1">
              <Text className="font-bold">{title}</Text>
              <Text className="text-caption text-muted">{desc}</Text>
            </View>
          </View>
        ))}
      </Card>
    </View>
  )
}

export function ArticleSectionBlock({ block, data, ...host }: BlockProps<'articleSection'>) {
  const { title, subtitle, link } = block
  const articles = listOf(data.articles).slice(0, limitOf(block.limit))
  return (
    <View>
      <BlockHeading
        host={host}
        title={title || '居家养老指南'}
        subtitle={subtitle}
        all={link ?? ALL_ARTICLES}
      />
      {articles.length === 0 ? (
        <NothingYet icon="book-open" text="暂无文章" />
      ) : (
        <Card flush className="px-4">
          {articles.map(({ id, title, cover_url, read_count }, index) => (
            <Tap
              key={id}
              host={host}
              to={{ type: 'page', value: `family-article-detail?id=${id}`, label: title }}
              className={`flex-row items-center gap-3 py-3 ${index > 0 ? 'border-t border-line' : ''}`}
            >
              {cover_url ? (
                <SmartImage uri={cover_url} style={{ width: 72, height: 54, borderRadius: 10 }} />
              ) : (
                <View className="h-13.5 w-18 items-center justify-center rounded-[10px] bg-brand-soft">
                  <Icon name="newspaper" tone="brand" size={20} />
                </View>
              )}
              <View className="flex-1 gap-0.5">
                <Text numberOfLines={3} className="font-semibold">
                  {title}
                </Text>
                <Text className="text-caption text-muted">{countOf(read_count)} 次阅读</Text>
              </View>
              <Chevron />
            </Tap>
          ))}
        </Card>
      )}
    </View>
  )
}

export function PaidContentBlock({ block, data, ...host }: BlockProps<'paidContent'>) {
  const courses = listOf(data.videos).slice(0, limitOf(block.limit))
  return (
    <View>
      <BlockHeading host={host} title={block.title || '精选内容'} all={ALL_COURSES} />
      {courses.length === 0 ? (
        <NothingYet icon="circle-play" text="暂无上架课程" />
      ) : (
        <View className="gap-3">
          {courses.map((course) => (
            <Course key={course.id} course={course} host={host} />
          ))}
        </View>
      )}
    </View>
  )
}

const BADGES = {
  free: { text: '免费', ground: 'bg-success' },
  members: { text: '会员专享', ground: 'bg-violet' },
  paid: { text: '付费', ground: 'bg-orange' },
}

function accessOf({ price, price_mode }: OfferedCourse) {
  // What only members can watch has no price.
  if (price_mode === 'subscription') return { badge: BADGES.members, access: '会员专享' }
  const isFree = price_mode === 'free' || (price_mode !== 'trial' && !(Number(price) > 0))
  if (isFree) return { badge: BADGES.free, access: '免费观看' }
  return { badge: BADGES.paid, access: price_mode === 'trial' ? '试看后收费' : '单次购买' }
}

function Course({ course, host }: { course: OfferedCourse; host: BlockHost }) {
  const { id, title, subtitle, cover_url, cover, has_trial, read_count, like_count } = course
  const { badge, access } = accessOf(course)
  return (
    <Tap
      host={host}
      to={{ type: 'page', value: `family-video-content?id=${id}`, label: title }}
      className="h-45 justify-between overflow-hidden rounded-2xl bg-ink"
    >
      <SmartImage uri={cover_url || cover || COURSE_COVER} className="absolute inset-0" />
      <View className="absolute inset-0 bg-linear-to-b from-black/5 via-black/15 to-black/75" />
      <View className="flex-row justify-between p-3">
        {has_trial ? (
          <Text className="rounded-md bg-black/45 px-2 py-0.5 text-caption text-white">可试看</Text>
        ) : (
          <View />
        )}
        <Text
          className={`rounded-md px-2 py-0.5 text-caption font-semibold text-white ${badge.ground}`}
        >
          {badge.text}
        </Text>
      </View>
      <View className="p-3">
        <Text numberOfLines={1} className="text-lead font-bold text-white">
          {title}
        </Text>
        {subtitle ? (
          <Text numberOfLines={1} className="text-caption text-white/85">
            {subtitle}
          </Text>
        ) : null}
        <View className="flex-row justify-between pt-1">
          <Text className="text-caption text-white/85">
            阅读 {countOf(read_count)} · 赞 {countOf(like_count)}
          </Text>
          <Text className="text-caption font-semibold text-white">{access}</Text>
        </View>
      </View>
    </Tap>
  )
}

export function ProductListBlock({ block, data, ...host }: BlockProps<'productList'>) {
  const products = pickedEntries<OfferedProduct>(block.productIds, block.products, data.products)
  if (products.length === 0) return <UnsetBlock text="未配置商品" />
  const isGrid = block.layout === 'grid'
  return (
    <View>
      <BlockHeading title={block.title} />
      <View className={isGrid ? 'flex-row flex-wrap justify-between gap-y-3' : 'gap-2'}>
        {products.slice(0, 10).map(({ id, name, image_url, cover_url, price }) => {
          const picture = image_url || cover_url
          const box = isGrid ? 'h-24' : 'size-16 rounded-xl overflow-hidden'
          return (
            <View key={id} style={isGrid && { width: '48%' }}>
              <Card flush>
                <Tap
                  host={host}
                  to={{ type: 'product', value: String(id), label: name }}
                  className={isGrid ? '' : 'flex-row items-center gap-3 p-3'}
                >
                  {picture ? (
                    <SmartImage uri={picture} className={box} />
                  ) : (
                    <View className={`items-center justify-center bg-brand-soft ${box}`}>
                      <Icon name="bag-shopping" tone="brand" size={22} />
                    </View>
                  )}
                  <View className={isGrid ? 'gap-1 p-3' : 'flex-1 gap-1'}>
                    <Text numberOfLines={2} className="font-semibold">
                      {name}
                    </Text>
                    {block.showPrice !== false && (
                      <Text className="text-lead font-bold text-price">¥{price ?? '-'}</Text>
                    )}
                  </View>
                </Tap>
              </Card>
            </View>
          )
        })}
      </View>
    </View>
  )
}

const countOf = (count: unknown) => Number(count) || 0

function NothingYet({ icon, text }: { icon: IconName; text: string }) {
  return (
    <Card className="items-center gap-2 py-8">
      <Icon name={icon} tone="muted" size={26} />
      <Text className="text-muted">{text}</Text>
    </Card>
  )
}
