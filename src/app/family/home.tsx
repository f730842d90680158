export { FamilyHomeDeepLink as default } from '@/auth/callback/entry-redirects'
