export interface HousekeepingProviderApplication {
  id: number
  company_name: string
  contact_name: string
  contact_phone: string
  intro?: string
  license_image?: string
  created_at?: string
  status: string
  review_note?: string
  /** Of the provider that its approval has created. */
  provider_code?: string
}

/** A company whose housekeepers take the items that are bound to it. */
export interface HousekeepingProvider {
  id: number
  /** "FWS0001". */
  code: string
  company_name: string
  contact_name: string
  contact_phone: string
  /** Whatever is not "active" is suspended. */
  status: string
  item_count?: number
  worker_count?: number
}

export interface HousekeepingWorker {
  id: number
  name: string
  phone?: string
  /** 0 is none: she takes open orders. */
  provider_id?: number
  provider_code?: string
  provider_name?: string
  service_blocks?: string[]
  certs?: string[]
  accept_orders: boolean
  certPercent?: number
  certDone?: string[]
  /** What the items on sale in her blocks ask for. */
  certRequired?: string[]
}

export interface BindableItem {
  id: number
  name: string
  status?: string
  hk_provider_id?: number | null
}
