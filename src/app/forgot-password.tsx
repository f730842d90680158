export { ForgotPasswordScreen as default } from '@/auth/forgot-password/forgot-password-screen'
