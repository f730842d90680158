import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'

const ENTRIES = '/api/v1/admin/catalog/quick-entries'

export interface QuickEntrySetting {
  entry_key: string
  /** The city's id; 0 for headquarters' default. */
  city_id: number
  enabled: boolean
}

export interface ActivitySessionStat {
  id: number
  item_name: string
  title: string
  city_id: number
  city_name: string
  session_date: string
  session_time: string
  location: string
  booked_slots: number
  total_slots: number
  /** "open", "full" or "ongoing"; anything else has ended. */
  status: string
}

export const quickEntrySettings = queryOptions({
  queryKey: ['console', 'quick-entries'],
  queryFn: () => readList<QuickEntrySetting>(ENTRIES),
})

export const activityStats = queryOptions({
  queryKey: ['console', 'activity-stats'],
  queryFn: () => readList<ActivitySessionStat>('/api/v1/admin/catalog/activity-stats'),
})

/** Switches an entry at the caller's own level: the backend knows which that is. */
export const toggleQuickEntry = (key: string, enabled: boolean) =>
  write(path`${ENTRIES}/${key}`, { method: 'PUT', body: { enabled } })
