/** A position that is known less well than this, in metres, is worth another try. */
export const LOW_ACCURACY = 100

export function formatAccuracy(position?: { accuracy?: number | null } | null) {
  const metres = Math.round(position?.accuracy ?? Number.NaN)
  if (!Number.isFinite(metres)) return '—（未采集）'
  if (metres <= 30) return '高精度定位'
  if (metres <= LOW_ACCURACY) return `定位（${metres} 米）`
  return `定位精度较低（${metres} 米），建议到开阔处重试`
}
