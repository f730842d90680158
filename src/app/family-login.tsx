export { FamilyLogin as default } from '@/auth/code-login/login-routes'
