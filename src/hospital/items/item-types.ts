/** A medical item of the institution, or one of headquarters' standard items. */
export interface MedicalItem {
  id: number
  /** "hq" marks a standard item, which is read-only here. */
  source?: string
  name?: string
  service_code?: string
  status?: string
  price?: number | string | null
  duration_min?: number | null
  tab_key?: string
  service_form?: string
  cert_types?: string[]
  worker_type?: string | null
  tools?: string[]
  sort?: number | null
  cover_image?: string
  item_meta?: Partial<MedicalValues>
  version?: string
}

interface MedicalValues {
  tab_key: string
  service_form: string
  risk_level: string
  order_required: string
  long_term_care: boolean
  description: string
  contraindication: string
  consent_note: string
}

/** An item as it is saved. It is written flat; the medical values come back under `item_meta`. */
export interface MedicalItemRequest extends MedicalValues {
  name: string
  price: number
  duration_min: number
  cert_types: string[]
  tools: string[]
  worker_type: string
  sort: number
  cover_image: string
}
