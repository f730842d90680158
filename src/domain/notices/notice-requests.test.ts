import { markAuthHydrated } from '@/core/api/api'
import { readUnread } from './notice-requests'

test.each([
  ['family', [{ id: 1 }, { id: 2, read: false }]],
  ['caregiver', [{ id: 2, read: false }]],
] as const)('what counts as unread for a %s', async (role, unread) => {
  markAuthHydrated()
  const notices = [{ id: 1 }, { id: 2, read: false }, { id: 3, read: true }]
  globalThis.fetch = async () => Response.json(notices)
  expect(await readUnread(role)).toEqual(unread)
})
