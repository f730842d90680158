export { FamilyBindPhoneScreen as default } from '@/auth/phone-bind/phone-screens'
