// One script for the blocks that a family's home does not hold unless the console adds them.
export {
  BlankBlock,
  CurrentTripBlock,
  EntryCardBlock,
  IncomeEntryBlock,
  MyOrdersBlock,
  NoticeBarBlock,
  ServiceGuideBlock,
  StatsOverviewBlock,
} from './caregiver-blocks'
export {
  ComboBannerBlock,
  ExperienceAdsBlock,
  MallBannerBlock,
  QuickEntriesBlock,
  ServiceGridBlock,
} from './core-blocks'
