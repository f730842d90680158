import { collection, type Row } from '../../core/store'

export interface Company {
  company_name: string
  contact_name: string
  contact_phone: string
  /** A file as `fileAddress` takes it, or an address on the web. */
  licence?: string
}

/** A company whose housekeepers take the items that are bound to it. */
export interface ProviderRecord extends Row, Company {
  /** "FWS0001". */
  code: string
  status: 'active' | 'suspended'
}

export interface ApplicationRecord extends Row, Company {
  intro: string
  created_at: string
  status: 'pending' | 'approved' | 'rejected'
  review_note?: string
  provider_id?: number
}

/** A housekeeper, as staff have entered her. */
export interface WorkerRecord extends Row {
  name: string
  phone: string
  /** Her caregiver account, once she has one. */
  account_id?: number
  /** 0 is none. */
  provider_id: number
  service_blocks: string[]
  certs: string[]
  accept_orders: boolean
}

export const hkProviders = collection<ProviderRecord>('hk_providers')
export const hkApplications = collection<ApplicationRecord>('hk_provider_applications')
export const hkWorkers = collection<WorkerRecord>('hk_workers', [
  'phone',
  'provider_id',
  'account_id',
])
