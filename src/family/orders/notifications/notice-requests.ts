import { api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type { FamilyNotice } from '../family-notice'

const NOTICES = '/api/v1/family/notifications'

/** Reading them marks them as read, which shows only when they are read again. */
export const familyNotices = {
  queryKey: ['family-notices'],
  async queryFn() {
    const notices = safeArray(await api<FamilyNotice[] | null>(NOTICES))
    const marked = api(`${NOTICES}/read`, { method: 'POST' })
    // Notices that are here need not wait for this, and stay whatever becomes of it.
    if (notices.length === 0) await marked
    else marked.catch(() => {})
    return notices
  },
}
