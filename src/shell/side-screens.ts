// All screens of both apps that lie off the daily roads: one line for each area. They are one script
// because they share much (ID cards, uploads, settings), and what two scripts share every visitor loads.

export * from '@/academy/course/screens'
export * from '@/academy/screens'
export * from '@/account/screens'
export * from '@/auth/screens'
export * from '@/caregiver/account/screens'
export * from '@/caregiver/verify/screens'
export * from '@/caregiver/work/screens'
export * from '@/content/screens'
export * from '@/family/account/screens'
export * from '@/housekeeping/screens'
export * from '@/mall/screens'
export * from '@/support/screens'
