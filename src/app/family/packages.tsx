import { offerScreen } from '@/family/booking/lazy-screens'

export default offerScreen('FamilyPackagesScreen')
