import type { ComponentType } from 'react'
import {
  BlankBlock,
  CurrentTripBlock,
  EntryCardBlock,
  IncomeEntryBlock,
  MyOrdersBlock,
  NoticeBarBlock,
  ServiceGuideBlock,
  StatsOverviewBlock,
} from './caregiver-blocks'
import {
  ArticleSectionBlock,
  CarouselBlock,
  PaidContentBlock,
  ProductListBlock,
  ServiceGuaranteeBlock,
} from './content-blocks'
import {
  ComboBannerBlock,
  ExperienceAdsBlock,
  MallBannerBlock,
  QuickEntriesBlock,
  ServiceGridBlock,
} from './core-blocks'
import type { HomeBlockType } from './home-block'
import type { BlockProps } from './home-block-data'

// The one door to the blocks: pages take the library from here as well.
export {
  buildDefaultBlock,
  /** @public */
  CAREGIVER_BLOCK_LIBRARY,
  /** @public */
  FAMILY_BLOCK_LIBRARY,
  getLibrary,
  /** @public */
  uniqueBlockKey,
} from './block-library'

const VIEWS: { [Type in HomeBlockType]: ComponentType<BlockProps<Type>> } = {
  serviceGrid: ServiceGridBlock,
  comboBanner: ComboBannerBlock,
  experienceAds: ExperienceAdsBlock,
  quickEntries: QuickEntriesBlock,
  mallBanner: MallBannerBlock,
  articleSection: ArticleSectionBlock,
  paidContent: PaidContentBlock,
  carousel: CarouselBlock,
  productList: ProductListBlock,
  serviceGuarantee: ServiceGuaranteeBlock,

  statsOverview: StatsOverviewBlock,
  currentTrip: CurrentTripBlock,
  hallEntry: EntryCardBlock,
  trainingEntry: EntryCardBlock,
  incomeEntry: IncomeEntryBlock,
  myOrders: MyOrdersBlock,
  noticeBar: NoticeBarBlock,
  serviceGuide: ServiceGuideBlock,
  blank: BlankBlock,
}

/**
 * One block of a home page, or nothing when it is off or of no known type. It fills the width that
 * it is given; pages key it by the block's key, so that a carousel keeps its place through reloads.
 */
export function renderHomeBlock({
  block,
  ...rest
}: Omit<BlockProps, 'block'> & {
  block?: BlockProps['block'] | null
}) {
  if (!block || block.enabled === false || !Object.hasOwn(VIEWS, block.type)) return null
  const View = VIEWS[block.type] as ComponentType<BlockProps>
  return <View block={block} {...rest} />
}
