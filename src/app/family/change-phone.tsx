export { FamilyChangePhoneScreen as default } from '@/auth/phone-bind/phone-screens'
