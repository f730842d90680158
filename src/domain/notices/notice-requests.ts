import { path, readList, write } from '@/core/api/request'
import type { AppRole } from '@/core/logins/saved-logins'
import { queryClient } from '@/core/query/query-client'

export const unreadKey = (role: AppRole) => [`${role}-unread-notices`]

const addressOf = (role: AppRole) => path`/api/v1/${role}/notifications`

/** A look at what is unread, which leaves it so. */
export async function readUnread<Notice extends { read?: boolean }>(role: AppRole) {
  const notices = await readList<Notice>(addressOf(role), { query: { unreadOnly: 1 } })
  // A backend that does not know the query answers with all. A family's notice is read only if it
  // says so; a caregiver's need not say anything.
  return notices.filter(({ read = role === 'caregiver' }) => !read)
}

/**
 * The notices of a role. Reading them marks them as read, which shows only when they are read
 * again.
 */
export const noticesOf = <Notice>(role: AppRole) => ({
  queryKey: [`${role}-notices`],
  async queryFn() {
    const notices = await readList<Notice>(addressOf(role))
    const marked = write(path`/api/v1/${role}/notifications/read`).then(async () => {
      // A look that began before would bring them back.
      await queryClient.cancelQueries({ queryKey: unreadKey(role) }, { silent: true })
      queryClient.setQueryData(unreadKey(role), [])
    })
    // Notices that are here need not wait for this, and stay whatever becomes of it.
    if (notices.length === 0) await marked
    else marked.catch(() => {})
    return notices
  },
})
