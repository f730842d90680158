import { queryOptions } from '@tanstack/react-query'
import type { Versioned } from '@/core/api/api'
import { ApiError, NoAnswer } from '@/core/api/api-error'
import { read, readList, write } from '@/core/api/request'
import { queryClient } from '@/core/query/query-client'
import { type MediaCaptureFile, uploadMediaCapture } from '@/device/upload/media-upload'
import type { BrandConfig, ListedAgreement } from './brand-types'

const BRAND = '/api/v1/admin/config/brand'

/** The backend draws every size of the icon before it answers. */
const DRAWING = { timeout: 30_000 }

export const brandConfig = queryOptions({
  queryKey: ['console', 'brand'],
  queryFn: () => read<BrandConfig>(BRAND),
})

async function confirmed(answer: Promise<Versioned<{ ok?: boolean }>>) {
  const { ok, version } = await answer
  if (!ok) throw new NoAnswer()
  return version
}

export type Brand = Versioned<Required<Pick<BrandConfig, 'app_name' | 'icon_key' | 'icon_url'>>>

export async function saveBrand(brand: Brand) {
  const body = { app_name: brand.app_name, icon_key: brand.icon_key }
  const options = { method: 'PUT', body, version: brand.version, ...DRAWING }
  const version = await confirmed(write(BRAND, options))
  // The cache gets the new values, or the next save would send the old name or icon should the
  // record not be read anew.
  queryClient.setQueryData(brandConfig.queryKey, (stored) => ({ ...stored, ...brand, version }))
}

export const regenerateIcons = () => confirmed(write(`${BRAND}/regen-icons`, DRAWING))

export function uploadIcon(file: MediaCaptureFile) {
  const ending = /png/i.test(file.mimeType) ? 'png' : 'jpg'
  const fileName = `brand-icon-${Date.now()}.${ending}`
  return uploadMediaCapture({ ...file, fileName, mimeType: file.mimeType || 'image/png' })
}

/** The agreements to choose from; null for an account that has no list of them. */
export const agreementChoices = queryOptions({
  queryKey: ['console', 'agreement-choices'],
  queryFn: () =>
    readList<ListedAgreement>('/api/v1/admin/agreements', { at: 'list' }).catch((error) => {
      if (error instanceof ApiError && [403, 404].includes(error.status)) return null
      throw error
    }),
})
