export { FamilyActivityScreen as default } from '@/family/booking/activities/activity-screen'
