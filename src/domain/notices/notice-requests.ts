import { path, readList, write } from '@/core/api/request'
import type { AppRole } from '@/core/logins/saved-logins'

/**
 * The notices of a role. Reading them marks them as read, which shows only when they are read
 * again.
 */
export const noticesOf = <Notice>(role: AppRole) => ({
  queryKey: [`${role}-notices`],
  async queryFn() {
    const notices = await readList<Notice>(path`/api/v1/${role}/notifications`)
    const marked = write(path`/api/v1/${role}/notifications/read`)
    // Notices that are here need not wait for this, and stay whatever becomes of it.
    if (notices.length === 0) await marked
    else marked.catch(() => {})
    return notices
  },
})
