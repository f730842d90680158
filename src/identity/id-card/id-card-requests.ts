import { read } from '@/core/api/request'
import type { AppRole } from '@/core/logins/saved-logins'
import { FINAL_OCR_CODES, type IdCardOcrResult } from './id-card-ocr'

export type IdCardSide = 'front' | 'back'

export const recogniseIdCard = (role: AppRole, side: IdCardSide, imageKey: string) =>
  read<IdCardOcrResult>(`/api/v1/${role}/id-card/ocr`, {
    method: 'POST',
    body: { imageKey, side },
    noRetryOnCodes: FINAL_OCR_CODES,
    hasErrorField: true,
  })

/** The name of the region that an ID number was issued in; "" when it is not known. */
export async function fetchRegionLabel(code: string): Promise<string> {
  const { label } = await read<{ label?: unknown }>('/api/v1/regions/path', { query: { code } })
  return typeof label === 'string' ? label.trim() : ''
}
