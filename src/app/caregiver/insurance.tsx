export { CgInsuranceScreen as default } from '@/caregiver/work/work-screens'
