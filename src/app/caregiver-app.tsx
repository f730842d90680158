export { CaregiverAppEntry as default } from '@/auth/callback/entry-redirects'
