import { api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type { AppRole } from '@/core/logins/saved-logins'

/** Reading them marks them as read, which shows only when they are read again. */
export const noticesOf = <Notice>(role: AppRole) => ({
  queryKey: [`${role}-notices`],
  async queryFn() {
    const path = `/api/v1/${role}/notifications`
    const notices = safeArray(await api<Notice[] | null>(path))
    const marked = api(`${path}/read`, { method: 'POST' })
    // Notices that are here need not wait for this, and stay whatever becomes of it.
    if (notices.length === 0) await marked
    else marked.catch(() => {})
    return notices
  },
})
