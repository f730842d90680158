export { CaregiverQuickLogin as default } from '@/auth/code-login/login-routes'
