/** Several services that are ordered as one, as the family app reads them. Amounts are in yuan. */
export interface ServicePackage {
  id: number
  /** As a service's own. */
  version?: string
  name: string
  /** The city's own name for the package. */
  local_name?: string | null
  tag: string
  description: string
  notice?: string
  /** The price of one visit. */
  price: number
  support_monthly: boolean
  monthly_zone: boolean
  monthly_price: number | null
  /** How many visits a month has. Ask `monthOf`: without a month a package is one visit. */
  times: number
  /** How long one visit takes, in minutes. */
  total_duration: number
  is_hot: boolean
  hot_weight: number
  sort: number
  cover_image?: string
  items: PackageItem[]
}

export interface PackageItem {
  id: number
  name: string
  /** The price of the service when it is ordered alone. */
  price: number
  durationMin: number
  certType: string
  description?: string
  isMedical: boolean
  /** Whether the service needs a care plan, as an item's `plan_required`. */
  planRequired?: boolean
  /** Whether the service is on sale in the city. */
  available: boolean
}

type Sold = Pick<ServicePackage, 'support_monthly' | 'monthly_price' | 'times' | 'price'>

/** A month of a package: its visits, and what they cost together. Some packages have none. */
export function monthOf({ support_monthly, monthly_price, times, price }: Sold) {
  if (!support_monthly) return undefined
  const visits = Math.max(1, Number(times) || 4)
  return { visits, price: monthly_price ?? (Math.round(price * 100) * visits) / 100 }
}

/**
 * The visits that a package's order still holds, for whoever may end it: they end together. Nothing for
 * an order of one visit.
 */
export const restOfPackage = (visits = 1) =>
  visits > 1 ? `套餐剩余的 ${visits} 次服务` : undefined

/** Whether a package cannot be ordered because one of its services is not on sale in the city. */
export const lacksService = ({ items }: Pick<ServicePackage, 'items'>) =>
  items.some(({ available }) => !available)
