export { FamilyEldersScreen as default } from '@/family/account/elders/elders-screen'
