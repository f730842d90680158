export { CgGrabHallScreen as default } from '@/caregiver/work/work-screens'
