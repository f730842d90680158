import { inChina } from '@/core/format/china-time'

export type WatermarkMeta = {
  orderId?: number | string | null
  caregiverName?: string
  /** Where the place lies, for when the device cannot tell its own. */
  lat?: number | null
  lng?: number | null
}

export const UNKNOWN = '—'

export function buildWatermarkText(
  { orderId, caregiverName }: WatermarkMeta,
  place: string,
  now?: Date,
): string {
  const order = String(orderId ?? '') || UNKNOWN
  const caregiver = caregiverName?.trim() || UNKNOWN
  const time = inChina(now?.getTime()).format('YYYY-MM-DD HH:mm')
  return `时间 ${time} | 地点 ${place || UNKNOWN} | 单号 ${order} | 护理员 ${caregiver}`
}

/** A position as the photo shows it. */
export function placeText(latitude: unknown, longitude: unknown): string {
  const numbers = [latitude, longitude].map((value) =>
    value === null || value === '' ? Number.NaN : Number(value),
  )
  return numbers.every(Number.isFinite)
    ? numbers.map((number) => number.toFixed(4)).join(',')
    : UNKNOWN
}

const MAX_SHRINKS = 8

/** The largest size, in pixels, at which the line fits; `measure` tells its width at a size. */
export function pickFontSize(measure: (size: number) => number, width: number): number {
  const allowed = 0.94 * width
  const smallest = Math.max(10, Math.round(0.012 * width))
  let size = Math.max(16, Math.round(0.03 * width))
  for (let shrinks = 0; shrinks < MAX_SHRINKS && !(measure(size) <= allowed); shrinks++) {
    if (size <= smallest) return smallest
    size = Math.max(smallest, Math.round(0.88 * size))
  }
  return size
}

/** Where the line stands: near the bottom edge, yet never above the top of a very small photo. */
const watermarkBaseline = (height: number, size: number) =>
  Math.max(height - Math.max(12, Math.round(0.03 * height)), size + 2)

const watermarkStrokeWidth = (size: number) => Math.max(2, 0.16 * size)

/** Where and how large the line stands on a photo; all in pixels. */
export type Stamp = { text: string; size: number; left: number; baseline: number; stroke: number }

export function stampOf(
  text: string,
  { width, height }: { width: number; height: number },
  measure: (size: number) => number,
): Stamp {
  const size = pickFontSize(measure, width)
  return {
    text,
    size,
    left: Math.max(0, (width - measure(size)) / 2),
    baseline: watermarkBaseline(height, size),
    stroke: watermarkStrokeWidth(size),
  }
}
