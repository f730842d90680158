import type { Versioned } from '@/core/api/api'

/** The name and the icon of the apps; empty ones stand for the built-in ones. */
export type BrandConfig = Versioned<{
  app_name?: string
  icon_key?: string
  icon_url?: string
  updated_by?: string
  updated_at?: string
}>

export type ListedAgreement = {
  id: number | string
  name: string
  category: string
  currentVersion?: string | null
}
