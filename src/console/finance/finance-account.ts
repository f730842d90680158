import type { AdminProfile } from '@/console/shell'

/** A city's own account: bound to that city, and free to ask for its profit. */
export const isRegionAccount = (profile: AdminProfile | null | undefined) =>
  profile?.accountType === 'region_master' || profile?.accountType === 'region_staff'
