import type { AdSlot } from './ad-slot'
import type { HomeBlock, HomeBlockLink, HomeBlockType, Id } from './home-block'

/** What the page under the blocks has loaded for them. What is missing counts as empty. */
export interface HomeBlockData {
  /** Services of the catalogue by id. */
  categories?: Record<string, { id: Id; name: string; icon?: string; color?: string }>
  packages?: Record<string, OfferedPackage>
  products?: Record<string, OfferedProduct>
  articles?: { id: Id; title: string; cover_url?: string; read_count?: number }[]
  videos?: OfferedCourse[]
  ads?: AdSlot[]
  adsLoading?: boolean
  /** The hottest services, in the order in which they show. */
  hotServices?: HotService[]

  stats?: CaregiverStats
  currentTrip?: { serviceName?: string; time?: string; address?: string } | null
  /** How many orders the caregiver can take. */
  availableCount?: number
}

/** An amount, which is drawn as it comes. */
type Amount = number | string | null

interface OfferedPackage {
  id: Id
  name: string
  description?: string
  monthly_price?: Amount
  price?: Amount
}

export interface OfferedProduct {
  id: Id
  name: string
  image_url?: string
  cover_url?: string
  price?: Amount
}

export interface OfferedCourse {
  id: Id
  title: string
  subtitle?: string
  cover_url?: string
  cover?: string
  price?: Amount
  price_mode?: string
  has_trial?: boolean
  read_count?: number
  like_count?: number
}

export interface HotService {
  id: Id
  kind: 'item' | 'package'
  name: string
  price?: Amount
  cover_image?: string
}

interface CaregiverStats {
  todayIncome?: Amount
  todayDone?: Amount
  ongoing?: Amount
  expectedIncome?: Amount
  balance?: Amount
}

export interface BlockHost {
  /** Whether the page is to look at only, as in the console: nothing can be tapped. */
  preview?: boolean
  /** Follows the link of what was tapped. */
  onNavigate?: (link: HomeBlockLink) => void
}

export interface BlockProps<Type extends HomeBlockType = HomeBlockType> extends BlockHost {
  block: HomeBlock<Type>
  data: HomeBlockData
}
