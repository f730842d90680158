import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { AppColors, Chips, FailureNotice, Line, Section, SelectBox } from '@/console/kit'
import { catalogCities } from '@/console/shell'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { lazyPart } from '@/core/ui/lazy-part'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import type {
  HomeBlocksConfig,
  HomeBlocksEnd,
  HomeBlockType,
} from '@/domain/home/blocks/home-block'
import type { HomeBlockData } from '@/domain/home/blocks/home-block-data'
import { END_NAMES, type End, listedBlocks } from './composition'
import { homeArticles, homeCourses, previewAds, type RefData } from './home-requests'
import { hotServicesOf } from './hot-items'

// The script that the family's home loads too. Imported plainly, it would join the common one.
const HomeBlockView = lazyPart(
  async () => (await import('@/domain/home/blocks/home-blocks')).renderHomeBlock,
)

const ZOOMS = [0.7, 0.8, 1].map((key) => ({ key, label: `${Math.round(key * 100)}%` }))

const toRecord = <Entry extends { id: number | string }>(list: Entry[]) =>
  Object.fromEntries(list.map((entry) => [entry.id, { ...entry, id: String(entry.id) }]))

type Props = { end: End; blocks: HomeBlocksConfig; refData: RefData }

export function Preview({ end, blocks, refData }: Props) {
  const [cityId, setCityId] = useState(0)
  const [zoom, setZoom] = useState(0.8)
  const cities = useScreenQuery(catalogCities)
  const ads = useScreenQuery(previewAds(cityId))
  const articles = useScreenQuery(homeArticles)
  const videos = useScreenQuery(homeCourses)

  const choices = [{ id: 0, name: '全部城市' }, ...(cities.data ?? [])]
  const cityName = choices.find(({ id }) => id === cityId)?.name
  const data: HomeBlockData = {
    categories: toRecord(refData.items),
    packages: toRecord(refData.packages),
    products: refData.products && toRecord(refData.products),
    articles: articles.data,
    videos: videos.data,
    ads: ads.data,
    adsLoading: ads.isLoading,
    hotServices: hotServicesOf(blocks, refData),
  }

  return (
    <Section>
      <View className="flex-row flex-wrap items-center gap-2">
        <View className="min-w-40 flex-1">
          <SelectBox
            label="预览"
            shown={`预览城市：${cityName ?? '全部城市'}`}
            choices={choices.map(({ id, name }) => ({ key: id, label: name }))}
            value={cityId}
            onChange={setCityId}
          />
        </View>
        <Chips label="缩放" choices={ZOOMS} value={zoom} onChange={setZoom} />
      </View>
      <FailureNotice query={cities} title="城市加载失败" />
      <FailureNotice query={ads} title="广告位加载失败" />
      <FailureNotice query={articles} title="文章加载失败" />
      <FailureNotice query={videos} title="课程加载失败" />
      <View className="-mx-4 web:overflow-x-auto">
        <AppColors>
          <PhonePreview end={end} page={blocks[end]} data={data} scale={zoom} cityName={cityName} />
        </AppColors>
      </View>
      <View className="items-center">
        <Line quiet>预览模式 · 仅展示视觉效果，不可点击跳转</Line>
      </View>
    </Section>
  )
}

/** The answers that blocks need: without its own, a block would say that there is nothing. */
const SOURCES: { [Type in HomeBlockType]?: keyof HomeBlockData } = {
  articleSection: 'articles',
  paidContent: 'videos',
  productList: 'products',
  experienceAds: 'ads',
}

const PHONE = { width: 375, height: 832 }

type PhoneProps = {
  end: End
  page: HomeBlocksEnd
  data: HomeBlockData
  scale: number
  cityName?: string
}

function PhonePreview({ end, page, data, scale, cityName }: PhoneProps) {
  const listed = listedBlocks(page)
  const drawn = listed.filter(({ block }) => {
    const source = SOURCES[block.type]
    return !source || data[source] || (source === 'ads' && data.adsLoading)
  })
  return (
    <View
      className="mx-auto overflow-hidden"
      style={{ width: PHONE.width * scale, height: PHONE.height * scale }}
    >
      <View
        className="absolute overflow-hidden rounded-4xl border-4 bg-page"
        style={{
          ...PHONE,
          borderColor: palette.bezel,
          transformOrigin: 'left top',
          transform: [{ scale }],
        }}
      >
        <View
          className="h-11 flex-row items-center justify-between px-5"
          style={{ backgroundColor: palette.bezel }}
        >
          <Text className="font-semibold text-white">{`${END_NAMES[end]} · 首页`}</Text>
          {cityName && <Text className="text-white">{`预览城市：${cityName}`}</Text>}
        </View>
        {data.adsLoading && (
          <Text className="bg-warning-soft py-1 text-center text-warning">广告位加载中…</Text>
        )}
        <ScrollView role="region" aria-label="首页预览" tabIndex={0} nestedScrollEnabled>
          <View className="gap-4 p-4">
            {listed.length === 0 && <Text className="py-40 text-center text-muted">未配置</Text>}
            {drawn.map(({ key, block }) => (
              <View
                key={key}
                // A picture of the page: nothing in it can be used, and the list names the blocks.
                aria-hidden
                aria-disabled={block.enabled === false}
                className={block.enabled === false ? 'opacity-35' : ''}
              >
                <HomeBlockView preview block={{ ...block, enabled: true }} data={data} />
              </View>
            ))}
          </View>
        </ScrollView>
      </View>
    </View>
  )
}
