import { IDENTITY_PAPERS } from '@/domain/id-card/identity-papers'

/**
 * Names a certificate. They come as names or as records, from different times with different
 * fields.
 */
export function certTypeName(entry: unknown): string {
  if (typeof entry === 'string') return entry.trim()
  if (typeof entry !== 'object' || entry === null) return ''
  const { certType, cert_type, name, cert_name } = entry as Record<string, unknown>
  return String(certType ?? cert_type ?? name ?? cert_name ?? '').trim()
}

/** The certificates worth showing, each name once. */
export function dedupeCerts<Entry>(list: readonly Entry[] | unknown): Entry[] {
  if (!Array.isArray(list)) return []
  const seen = new Set(['', ...IDENTITY_PAPERS])
  return list.filter((entry) => {
    const name = certTypeName(entry)
    if (seen.has(name)) return false
    seen.add(name)
    return true
  })
}
