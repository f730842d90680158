export { ScanLoginScreen as default } from '@/auth/scan-login/scan-login-screen'
