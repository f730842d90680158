/** What the home pages of both apps are made of, as the marketing console writes them. */
export interface HomeBlocksConfig {
  family: HomeBlocksEnd
  caregiver: HomeBlocksEnd
}

export interface HomeBlocksEnd {
  /** Block keys, top to bottom. */
  blockOrder: string[]
  blocks: Record<string, HomeBlock>
  blocksV2?: unknown
}

export type HomeBlockType = keyof BlockFields

/** One block, or with a type the block of that type. */
export type HomeBlock<Type extends HomeBlockType = HomeBlockType> = {
  [Each in Type]: {
    type: Each
    /** The block's key, unique within one app: the type, or the type with "_" and a number. */
    key: string
    /** Whether the block shows. Only false hides it. */
    enabled?: boolean
    title?: string
  } & BlockFields[Each]
}[Type]

/** Where a tap leads. Blocks pass it on as it is; the page they stand on decides what it opens. */
export interface HomeBlockLink {
  type: string
  value: string
  /** Names the destination for people. */
  label: string
}

export type Id = number | string

/**
 * What each type of block holds. Every field may be missing: the console leaves out what nobody has
 * set.
 */
interface BlockFields {
  serviceGrid: {
    layout?: {
      columns?: number
      iconPosition?: 'top' | 'left'
      cardRadius?: number
      gap?: number
    }
    radius?: number
    categoryIds?: Id[]
    items?: ServiceGridItem[]
    moreEntry?: boolean
  }
  comboBanner: {
    subtitle?: string
    layout?: string
    packageIds?: Id[]
    packages?: { id: Id; name: string }[]
  }
  experienceAds: { carousel?: { enabled?: boolean; interval?: number } }
  quickEntries: {
    items?: QuickEntry[]
    hotEnabled?: boolean
    hotTitle?: string
    hotItems?: HotItemRef[]
    /** Whether saving the page writes the hot marks of the catalogue as well. */
    followDirectoryHot?: boolean
  }
  mallBanner: {
    subtitle?: string
    /** Where the block leads: a path in compositions from before links were records. */
    link?: HomeBlockLink | string
    bgColor?: string
    icon?: string
    badge?: string
    buttonText?: string
  }
  articleSection: { subtitle?: string; limit?: number; link?: HomeBlockLink }
  paidContent: { limit?: number }
  carousel: {
    slides?: { image: string; link: HomeBlockLink | null }[]
    /** How long a page shows, in seconds. */
    interval?: number
    autoPlay?: boolean
    radius?: number
  }
  productList: {
    productIds?: Id[]
    products?: { id: Id; name: string }[]
    layout?: 'horizontal' | 'grid'
    showPrice?: boolean
  }
  serviceGuarantee: { items?: BlockEntry[] }

  statsOverview: { metrics?: { k: string; label: string; enabled?: boolean }[] }
  currentTrip: { buttonText?: string }
  hallEntry: EntryCard
  trainingEntry: EntryCard
  incomeEntry: { showBalance?: boolean; buttonText?: string; link?: HomeBlockLink }
  myOrders: { statuses?: { pending?: boolean; serving?: boolean; done?: boolean } }
  serviceGuide: { items?: BlockEntry[] }
  blank: { height?: number }

  noticeBar: { text?: string; items?: HomeNotice[]; link?: HomeBlockLink | null }
}

/** A service that the console picked, or what the family home shows otherwise on a category. */
interface ServiceGridItem {
  id?: Id
  service_id?: Id
  name?: string

  key?: Id
  title?: string
  subtitle?: string
  enabled?: boolean
  sort?: number

  icon?: string
  color?: string | { bg: string; color: string }
}

interface QuickEntry {
  icon?: string
  title: string
  link?: HomeBlockLink | string
  bg?: string

  key?: string
  subtitle?: string
  color?: string
  enabled?: boolean
  sort?: number
  /** The first day, "YYYY-MM-DD"; `endAt` is the last one. */
  startAt?: string
  endAt?: string
}

interface HotItemRef {
  id: number
  kind: 'item' | 'package'
}

interface BlockEntry {
  icon?: string
  title: string
  desc: string
  link?: HomeBlockLink
}

interface EntryCard {
  subtitle?: string
  buttonText?: string
  link?: HomeBlockLink
  icon?: string
}

export interface HomeNotice {
  id: string
  text: string
  link: HomeBlockLink | null
  enabled?: boolean
  /** The first day, "YYYY-MM-DD", or empty for no bound; `endAt` is the last one. */
  startAt?: string
  endAt?: string
}
