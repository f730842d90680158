import { queryOptions } from '@tanstack/react-query'
import { path, read, readList, write } from '@/core/api/request'
import type { AppRole } from '@/core/logins/saved-logins'

export interface Announcement {
  text: string
  /** "url" for a web page; anything else is a path of the app. */
  linkType: string | null
  linkValue: string | null
}

/**
 * The platform's news. They are the same for everybody, and asked for so often that a second
 * attempt would gain nothing.
 */
export const announcements = (role: AppRole, cityId?: number | null) =>
  queryOptions({
    queryKey: ['announcements', role, cityId],
    queryFn: () =>
      readList<Announcement>('/api/v1/announcements', {
        at: 'announcements',
        query: { role, cityId },
        authToken: null,
        noRetry: true,
        skipRegionParam: true,
      }),
  })

export const isPhoneBound = async () =>
  (await read<{ bound?: boolean }>('/api/v1/auth/phone-status')).bound !== false

export const saveBasicProfile = (
  role: AppRole,
  body: { nickname: string } | { avatarKey: string },
) => write(path`/api/v1/${role}/basic-profile`, { method: 'PUT', body })
