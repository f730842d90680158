export { FamilyBookingScreen as default } from '@/family/booking/checkout/booking-screen'
