export { FamilyQuickLogin as default } from '@/auth/code-login/login-routes'
