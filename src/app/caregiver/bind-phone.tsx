export { CgBindPhoneScreen as default } from '@/auth/phone-bind/phone-screens'
