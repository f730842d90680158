export { FamilyServicesScreen as default } from '@/family/catalog/services/services-screen'
