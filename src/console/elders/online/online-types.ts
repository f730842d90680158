import type { IdCardRecord } from '@/console/kit'

export interface OnlineCaregiverRow {
  id: number
  name?: string
  nickname?: string
  status: string
  phone_masked?: string
  city?: string
  area_name?: string
  online_since?: string
  last_seen_at?: string
  service_count?: number
}

type Texts<Name extends string> = Partial<Record<Name, string | null>>

export interface CaregiverOnlineDetail {
  base?: Texts<'name' | 'nickname' | 'phone_masked' | 'status' | 'face_check_status'> &
    Texts<'city_name' | 'area_name' | 'org_name' | 'id_card_masked'> &
    Texts<'created_at' | 'register_ip' | 'register_city' | 'last_seen_at' | 'online_since'> &
    Texts<'last_login' | 'last_login_ip' | 'last_login_city' | 'device'> & {
      current_level?: string | number | null
      rating?: number | null
      id_verified?: boolean
      id_card_info?: IdCardRecord
    }
  orders?: { order_count?: number; done_count?: number; total_income?: number }
}
