export { CgEarningsScreen as default } from '@/caregiver/work/work-screens'
