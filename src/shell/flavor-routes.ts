const FAMILY_PATHS = ['/family/', '/profile', '/mall', '/cart', '/orders', '/notifications']
const CAREGIVER_PATHS = ['/caregiver/', '/hall', '/dispatch', '/appointments', '/earnings', '/me']

const belongs = (path: string, entries: string[]) =>
  entries.some((entry) =>
    entry.endsWith('/') ? path.startsWith(entry) : path === entry || path.startsWith(`${entry}/`),
  )

/** Where a path of the other app leads in this one, or nothing when the path may stay. */
export function flavorTarget(path: string, isCaregiver: boolean) {
  if (isCaregiver) {
    if (path === '/family-login') return '/caregiver-login'
    return belongs(path, FAMILY_PATHS) ? '/hall' : undefined
  }
  if (path === '/caregiver-login') return '/family-login'
  return belongs(path, CAREGIVER_PATHS) ? '/' : undefined
}
