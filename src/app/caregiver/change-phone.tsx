export { CgChangePhoneScreen as default } from '@/auth/phone-bind/phone-screens'
