export { CgNotificationsScreen as default } from '@/caregiver/work/work-screens'
