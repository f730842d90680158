import {
  buildBranchNavGroups,
  HOSPITAL_GROUPS,
  NAV_GROUPS,
  type NavGroup,
  type NavItem,
} from './menus'
import { CAREGIVER_READERS, ORDER_PAGE_READERS } from './rights'
import { type AdminProfile, canAny, isAdministrator, isHospitalRole } from './roles'

type Someone = AdminProfile | null | undefined

/** The page to which every console's lists, messages and figures link. It opens with its order. */
const ORDER_DETAIL = '/admin/order-detail'

/** Headquarters' pages that no menu offers, with the roles that may open them beside `hq_admin`. */
const OUTSIDE_THE_MENU: [path: string, roles: string[]][] = [
  ['/admin/comment-management', ['hq_ops']],
  ['/admin/call-settings', ['hq_ops']],
  ['/admin/agreements', ['hq_ops']],
  ['/admin/appearance', ['hq_finance', 'hq_ops', 'hq_qc']],
]
/** The pages that are open to every branch: they only lead on to its finance page. */
const OPEN_IN_BRANCHES = ['/branch/payment-accounts', '/branch/platform-rate']
const HQ_ONLY = ['/admin/agreements', '/admin/ai-config', '/admin/call-settings']

const isUnder = (path: string, known: string) => path === known || path.startsWith(`${known}/`)

/** The entry that a path belongs to: of those that it lies under, the one with the longest path. */
export function entryOf(groups: NavGroup[], path: string) {
  let found: NavItem | undefined
  for (const item of groups.flatMap(({ items }) => items)) {
    // The hospital's home would cover every path of its console.
    const matches = item.path === '/hospital' ? path === item.path : isUnder(path, item.path)
    if (matches && item.path.length > (found?.path.length ?? 0)) found = item
  }
  return found
}

const opens = (profile: Someone, { perms, roles }: NavItem) =>
  (perms.length === 0 || canAny(profile, perms)) &&
  (roles?.includes(profile?.adminRole ?? '') ?? true)

export function canAccessAdminRoute(profile: Someone, path: string) {
  if (isAdministrator(profile)) return true
  if (!profile?.adminRole) return false
  // Headquarters' staff find a caregiver in the list; her record is the administrators' alone.
  if (path.startsWith('/admin/caregivers/')) return false
  // A transcript opens for whoever may open the list that leads to it.
  const entry = entryOf(NAV_GROUPS, path.replace('/ai-chat-detail', '/ai-workbench'))
  if (entry) return opens(profile, entry)
  if (isUnder(path, ORDER_DETAIL)) return canAny(profile, ORDER_PAGE_READERS.codes)
  const roles = OUTSIDE_THE_MENU.find(([known]) => isUnder(path, known))?.[1]
  return roles?.includes(profile.adminRole) ?? false
}

const BRANCH_GROUPS = buildBranchNavGroups()

export function canAccessBranchRoute(profile: Someone, path: string) {
  if (isAdministrator(profile)) return true
  if (!profile?.adminRole) return false
  if (OPEN_IN_BRANCHES.some((known) => isUnder(path, known))) return true
  // A stand-in for a city's master works on all but the accounts of its staff.
  if (isUnder(path, '/branch/accounts') && profile.accountType !== 'region_master') return false
  // Finance finds a caregiver in the list, and opens her funds there.
  if (path.startsWith('/branch/caregivers/')) return canAny(profile, CAREGIVER_READERS.codes)
  const entry = entryOf(BRANCH_GROUPS, path)
  if (entry) return opens(profile, entry)
  const atHq = path.replace(/^\/branch\//, '/admin/')
  if (isUnder(atHq, ORDER_DETAIL)) return canAny(profile, ORDER_PAGE_READERS.codes)
  return !entryOf(NAV_GROUPS, atHq) && !HQ_ONLY.some((known) => isUnder(atHq, known))
}

export function canAccessHospitalRoute(profile: Someone, path: string) {
  if (isAdministrator(profile)) return true
  const entry = entryOf(HOSPITAL_GROUPS, path || '/hospital')
  return isHospitalRole(profile) && entry !== undefined && opens(profile, entry)
}

/** A menu with only the entries that a rule admits. */
export const admittedMenu = (groups: NavGroup[], admits: (path: string) => boolean) =>
  groups
    .map((group) => ({ ...group, items: group.items.filter(({ path }) => admits(path)) }))
    .filter(({ items }) => items.length > 0)
