import { api } from '@/core/api/api'
import { FINAL_OCR_CODES, type IdCardOcrResult } from '@/identity/id-card/id-card-ocr'

export type IdCardSide = 'front' | 'back'

export const recogniseIdCard = (side: IdCardSide, imageKey: string) =>
  api<IdCardOcrResult | null>('/api/v1/family/id-card/ocr', {
    method: 'POST',
    body: { imageKey, side },
    noRetryOnCodes: FINAL_OCR_CODES,
  })

/** The name of the region that an ID number was issued in; "" when it is not known. */
export async function fetchRegionLabel(code: string): Promise<string> {
  const path = `/api/v1/regions/path?code=${encodeURIComponent(code)}`
  const answer = await api<{ label?: unknown } | null>(path)
  return typeof answer?.label === 'string' ? answer.label.trim() : ''
}
