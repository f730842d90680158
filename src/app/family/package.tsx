export { FamilyPackageScreen as default } from '@/family/booking/packages/package-screen'
