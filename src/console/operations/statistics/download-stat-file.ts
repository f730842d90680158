import { Platform } from 'react-native'
import { BASE, getApiToken } from '@/core/api/api'
import { scopeHeaders, withScope } from '@/core/api/request-scope'
import { safeObject } from '@/core/format/safe'
import { openExport } from '@/core/shell/open-export'

export function fileNameIn(disposition: string): string | undefined {
  const name =
    /filename\*=UTF-8''([^;]+)/i.exec(disposition)?.[1] ??
    /filename=([^;]+)/i.exec(disposition)?.[1]?.replaceAll('"', '')
  try {
    return decodeURIComponent(name ?? '').trim() || undefined
  } catch {
    return name
  }
}

/** Saves a file of the same cities as the screen's figures, under the name that the server gives. */
export async function downloadStatFile(path: string, fallbackName: string) {
  const token = await getApiToken()
  const response = await fetch(BASE + withScope(path), {
    cache: 'no-store',
    headers: { Authorization: token ? `Bearer ${token}` : '', ...scopeHeaders() },
  })
  if (!response.ok) {
    const { error } = safeObject(await response.json().catch(() => null))
    throw new Error(typeof error === 'string' && error ? error : '导出失败')
  }
  const name = fileNameIn(response.headers.get('Content-Disposition') ?? '')
  // A wireless network's login page comes with status 200, and is no spreadsheet.
  const isPage = response.headers.get('Content-Type')?.startsWith('text/html')
  if (isPage && !fallbackName.endsWith('.html')) throw new Error('导出失败')
  if (Platform.OS !== 'web') throw new Error('导出需在浏览器中打开')
  await openExport(response, name ?? fallbackName)
}
