import type { ComponentType } from 'react'
import { entryIn } from '@/core/format/safe'
import { lazyPart } from '@/core/ui/lazy-part'
import {
  ArticleSectionBlock,
  CarouselBlock,
  PaidContentBlock,
  ProductListBlock,
  ServiceGuaranteeBlock,
} from './content-blocks'
import type { HomeBlockType } from './home-block'
import type { BlockProps } from './home-block-data'

const further = () => import('./further-blocks')

const VIEWS: { [Type in HomeBlockType]: ComponentType<BlockProps<Type>> } = {
  serviceGrid: lazyPart(async () => (await further()).ServiceGridBlock),
  comboBanner: lazyPart(async () => (await further()).ComboBannerBlock),
  experienceAds: lazyPart(async () => (await further()).ExperienceAdsBlock),
  quickEntries: lazyPart(async () => (await further()).QuickEntriesBlock),
  mallBanner: lazyPart(async () => (await further()).MallBannerBlock),
  articleSection: ArticleSectionBlock,
  paidContent: PaidContentBlock,
  carousel: CarouselBlock,
  productList: ProductListBlock,
  serviceGuarantee: ServiceGuaranteeBlock,

  statsOverview: lazyPart(async () => (await further()).StatsOverviewBlock),
  currentTrip: lazyPart(async () => (await further()).CurrentTripBlock),
  hallEntry: lazyPart<BlockProps<'hallEntry'>>(async () => (await further()).EntryCardBlock),
  trainingEntry: lazyPart<BlockProps<'trainingEntry'>>(
    async () => (await further()).EntryCardBlock,
  ),
  incomeEntry: lazyPart(async () => (await further()).IncomeEntryBlock),
  myOrders: lazyPart(async () => (await further()).MyOrdersBlock),
  noticeBar: lazyPart(async () => (await further()).NoticeBarBlock),
  serviceGuide: lazyPart(async () => (await further()).ServiceGuideBlock),
  blank: lazyPart(async () => (await further()).BlankBlock),
}

/**
 * Draws one block of a home page, or nothing when it is off or of no known type. It fills the width
 * that it is given; pages key it by the block's key, so that a carousel keeps its place through
 * reloads.
 */
export function renderHomeBlock({
  block,
  ...rest
}: Omit<BlockProps, 'block'> & {
  block?: BlockProps['block'] | null
}) {
  if (!block || block.enabled === false) return null
  const View = entryIn(VIEWS, block.type) as ComponentType<BlockProps> | undefined
  return View ? <View block={block} {...rest} /> : null
}
