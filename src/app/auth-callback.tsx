export { AuthCallbackScreen as default } from '@/auth/callback/auth-callback-screen'
