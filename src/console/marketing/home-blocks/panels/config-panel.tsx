import type { ComponentType } from 'react'
import { Section } from '@/console/kit'
import { entryIn } from '@/core/format/safe'
import { getLibrary } from '@/domain/home/blocks/block-library'
import type { HomeBlockType } from '@/domain/home/blocks/home-block'
import {
  CurrentTripPanel,
  HallEntryPanel,
  IncomeEntryPanel,
  MyOrdersPanel,
  StatsOverviewPanel,
} from './caregiver-panels'
import { type PanelProps, TextField, ToggleRow } from './controls'
import {
  BannerPanel,
  CarouselPanel,
  EntriesPanel,
  NoticeBarPanel,
  QuickEntriesPanel,
} from './entry-panels'
import { ExperienceAdsEditor } from './experience-ads-editor'
import {
  ArticleSectionPanel,
  ComboBannerPanel,
  PaidContentPanel,
  ProductListPanel,
  ServiceGridPanel,
} from './family-panels'

const PANELS: { [Type in HomeBlockType]?: ComponentType<PanelProps<Type>> } = {
  serviceGrid: ServiceGridPanel,
  comboBanner: ComboBannerPanel,
  experienceAds: ExperienceAdsEditor,
  quickEntries: QuickEntriesPanel,
  mallBanner: BannerPanel,
  articleSection: ArticleSectionPanel,
  paidContent: PaidContentPanel,
  carousel: CarouselPanel,
  productList: ProductListPanel,
  serviceGuarantee: EntriesPanel,
  noticeBar: NoticeBarPanel,
  statsOverview: StatsOverviewPanel,
  currentTrip: CurrentTripPanel,
  hallEntry: HallEntryPanel,
  myOrders: MyOrdersPanel,
  incomeEntry: IncomeEntryPanel,
  trainingEntry: BannerPanel,
  serviceGuide: EntriesPanel,
}

const hasTitle = (type: string) => !['blank', 'currentTrip', 'statsOverview'].includes(type)

/** The settings of one block. Each change goes to the editor at once, and is saved with the page. */
export function ConfigPanel(props: PanelProps) {
  const { end, block, onChange } = props
  const entry = [...getLibrary(end), ...getLibrary('family')].find(
    ({ type }) => type === block.type,
  )
  const Panel = entryIn(PANELS, block.type) as ComponentType<PanelProps> | undefined
  return (
    <Section title={entry?.name ?? block.type} note={entry?.desc}>
      <ToggleRow
        label="区块启用"
        value={block.enabled}
        onChange={(enabled) => onChange({ enabled })}
      />
      {hasTitle(block.type) && (
        <TextField
          label="模块标题"
          placeholder="输入标题"
          value={block.title}
          onChange={(title) => onChange({ title })}
        />
      )}
      {Panel && <Panel {...props} />}
    </Section>
  )
}
