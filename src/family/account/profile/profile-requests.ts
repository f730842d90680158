import { queryOptions } from '@tanstack/react-query'
import { read, readList, write } from '@/core/api/request'
import type { BusinessProfile, BusinessType } from '@/domain/catalog/business-profile'

type Gender = 'male' | 'female' | 'unknown'
type Relation = 'self' | 'child' | 'spouse' | 'other'

/** The family's account at a glance. */
export interface FamilyMe {
  nickname?: string
  avatarUrl?: string
  gender?: Gender
  signature?: string
  phone?: string
  id_verified?: boolean
  /** The verified name, which no form of the profile changes. */
  real_name?: string
  /** The name as the family writes it. */
  realName?: string
  activeOrderCount?: number
  couponCount?: number
  elderCount?: number
  pendingReviewCount?: number
}

export interface FamilyBasicProfile {
  nickname?: string
  /** The name as the family writes it. The verified one is another, which no form changes. */
  realName?: string
  gender?: Gender
  relation?: Relation
  phone?: string
  addressCount?: number
}

export const familyMe = queryOptions({
  queryKey: ['family-me'],
  queryFn: () => read<FamilyMe>('/api/v1/family/me'),
})

export const familyBasicProfile = queryOptions({
  queryKey: ['family-basic-profile'],
  queryFn: () => read<FamilyBasicProfile>('/api/v1/family/basic-profile'),
})

export const businessProfiles = (profileType: BusinessType) =>
  queryOptions({
    queryKey: ['family-business-profiles', profileType],
    queryFn: () =>
      readList<BusinessProfile>('/api/v1/family/business-profiles', { query: { profileType } }),
  })

type Changeable = 'nickname' | 'realName' | 'gender' | 'relation' | 'signature' | 'avatarKey'

/** Changes the profile. What is empty is left out, and so stays as it is. */
export function changeProfile(changes: Partial<Record<Changeable, string | null>>) {
  const filled = Object.entries(changes)
    .map(([name, text]) => [name, text?.trim()])
    .filter(([, text]) => text)
  return write<FamilyMe>('/api/v1/family/basic-profile', {
    method: 'PUT',
    body: Object.fromEntries(filled),
  })
}
