import { BASE, getApiToken, getGlobalFinanceCityParam, isFinancePath } from '@/core/api/api'
import { openExport } from './open-export'

function exportUrl(path: string) {
  const city = getGlobalFinanceCityParam()
  if (city === null || !isFinancePath(path) || path.includes('cityId=')) return BASE + path
  return `${BASE}${path}${path.includes('?') ? '&' : '?'}cityId=${encodeURIComponent(city)}`
}

/**
 * Fetches a spreadsheet that the server builds and opens it. Fails without a message when the
 * server refuses: each caller has its own text for that.
 */
export async function downloadBackendFile(path: string, name: string): Promise<void> {
  const token = await getApiToken()
  const response = await fetch(exportUrl(path), {
    cache: 'no-store',
    headers: token ? { Authorization: `Bearer ${token}` } : undefined,
  })
  // A wireless network's login page comes with status 200, and is no spreadsheet.
  const isPage = response.headers.get('Content-Type')?.startsWith('text/html')
  if (!response.ok || isPage) throw new Error()
  await openExport(response, name)
}
