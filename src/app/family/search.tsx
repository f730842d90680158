export { FamilySearchScreen as default } from '@/family/search/search-screen'
