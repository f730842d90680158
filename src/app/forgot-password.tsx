export { ForgotPassword as default } from '@/auth/code-login/login-routes'
