import { ApiError, BASE, getApiToken } from '@/core/api/api'
import { scopeHeaders, withScope } from '@/core/api/request-scope'
import { openExport } from './open-export'

/**
 * Fetches a spreadsheet that the server builds and opens it. It is scoped like a read, so that it
 * holds what its screen shows. A refusal is an `ApiError` with its status and without a message:
 * each caller has its own text for that.
 */
export async function downloadBackendFile(
  path: string,
  name: string,
  { skipRegionParam = false } = {},
): Promise<void> {
  const token = await getApiToken()
  const response = await fetch(BASE + withScope(path, skipRegionParam), {
    cache: 'no-store',
    headers: { ...scopeHeaders(), ...(token && { Authorization: `Bearer ${token}` }) },
  })
  // A wireless network's login page comes with status 200, and is no spreadsheet.
  const isPage = response.headers.get('Content-Type')?.startsWith('text/html')
  if (!response.ok) throw Object.assign(new ApiError(response.status, null), { message: '' })
  if (isPage) throw new Error()
  await openExport(response, name)
}
