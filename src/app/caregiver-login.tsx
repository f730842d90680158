export { CaregiverLogin as default } from '@/auth/code-login/login-routes'
