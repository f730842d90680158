import type { Owned } from '../content-origin'

export interface AnnouncementBody {
  text: string
  role: 'family' | 'caregiver' | 'all'
  linkType: 'page' | 'url' | null
  /** A path of the app, or a web address. */
  linkValue: string | null
  enabled: boolean
  /** "YYYY-MM-DD", perhaps with " HH:mm"; null for no bound. A bare end includes its day. */
  startAt: string | null
  endAt: string | null
}

export interface Announcement extends AnnouncementBody, Owned {
  id: number
  version?: string
  createdAt: string
  city_name?: string
}
