export { CgCarePlansScreen as default } from '@/caregiver/work/work-screens'
