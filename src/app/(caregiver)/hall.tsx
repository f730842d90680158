export { CgHallScreen as default } from '@/caregiver/work/work-screens'
