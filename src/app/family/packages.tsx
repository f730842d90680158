export { FamilyPackagesScreen as default } from '@/family/booking/packages/packages-screen'
