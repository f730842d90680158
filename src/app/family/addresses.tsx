export { FamilyAddressesScreen as default } from '@/family/account/addresses/addresses-screen'
